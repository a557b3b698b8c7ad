/*
 * Links a phone number to the account, or replaces it, by a code sent by SMS. The first form hands
 * the number to `phone.request`; once `phone.isRequested` is true, its button gives way to a
 * second form that hands the code to `phone.verify`. All progress is held in `phone`, while
 * `user.phone` is the number already linked and is only displayed.
 */
import { CODE_LENGTH } from '@/accounts/useOneTimeCode'
import type { User } from '@/core/session/user'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/fields/CodeField'
import { TextField } from '@/ui/fields/TextField'
import { BOX, ButtonPair, EnterForm } from './parts'
import { normalPhone } from './rules'
import type { PhoneCheck } from './usePhoneCheck'

/**
 * Serves as placeholder and as the input of the hint, which runs it through `normalPhone`. The
 * converted number in the text therefore follows the rule in the code and can't drift from it.
 */
const SAMPLE = '04121234567'

export function PhoneTab({
  user,
  phone,
  isBusy,
}: {
  user: User
  phone: PhoneCheck
  isBusy: boolean
}) {
  // The two forms are siblings, since HTML forms can't be nested. The number stays visible during
  // the code step, with `phone.isLocked` deciding whether it can be edited. A code shorter than
  // `CODE_LENGTH` keeps the second button disabled.
  return (
    <div className="grid gap-4">
      <EnterForm onSend={phone.request}>
        <TextField
          label="Número de Teléfono (Venezuela)"
          type="tel"
          autoComplete="tel"
          placeholder={SAMPLE}
          hint={`Si escribes ${SAMPLE} se convertirá automáticamente a ${normalPhone(SAMPLE)}`}
          disabled={phone.isLocked}
          value={phone.number}
          onChange={phone.setNumber}
        />
        {!phone.isRequested && (
          <Button type="submit" isBusy={phone.isRunning} disabled={isBusy || !phone.isNew}>
            {user.phone ? 'Cambiar' : 'Vincular'}
          </Button>
        )}
      </EnterForm>
      {phone.isRequested && (
        <EnterForm className={BOX} onSend={phone.verify}>
          <CodeField
            isOneTimeCode
            autoFocus
            label="Código de Verificación SMS"
            value={phone.code}
            onChange={phone.setCode}
          />
          <ButtonPair>
            <Button look="quiet" disabled={phone.isRunning} onClick={phone.cancel}>
              Cancelar
            </Button>
            <Button
              type="submit"
              isBusy={phone.isRunning}
              disabled={isBusy || phone.code.length < CODE_LENGTH}
            >
              Verificar
            </Button>
          </ButtonPair>
        </EnterForm>
      )}
      {user.phone && (
        <Notice tone="good" title="Verificado">
          {user.phone}
        </Notice>
      )}
      {phone.replaced && (
        <Notice tone="warning" title={`¿Ya no usas el ${phone.replaced}?`}>
          Allí te siguen pagando por pago móvil. Cámbialo también en «Datos de Retiro» y, si lo
          escribiste allí, en los métodos de pago de tu tienda, en tus rifas y en tu currículum.
        </Notice>
      )}
    </div>
  )
}
