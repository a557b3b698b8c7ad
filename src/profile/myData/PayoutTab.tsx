/*
 * Edits the bank, phone and wallet data that prefill withdrawal requests, and saves them with a
 * one-time code. The values live in `payout.form`, and every edit goes back through
 * `payout.change`, so the components here keep no state of their own. Saving takes two presses of
 * buttons that share the same submit props: the first asks for a code, and once
 * `payout.awaitsCode` is true the second sends the code with the data. Nothing can be edited or
 * sent until the stored record has been read.
 */
import { ShieldCheck } from 'lucide-react'
import { NoWayForCodes } from '@/accounts/NoWayForCodes'
import { CODE_LENGTH } from '@/accounts/useOneTimeCode'
import { bankNameOf, PAYOUT_BANK_OPTIONS } from '@/core/money/banks'
import { Form } from '@/core/writes/Form'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/fields/CodeField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { EarlierWithdrawals } from './EarlierWithdrawals'
import { BOX, ButtonPair, Intro, RecordNotes } from './parts'
import type { PayoutEditor } from './usePayoutData'

interface PayoutProps {
  payout: PayoutEditor
  isBusy: boolean
}

export function PayoutTab({
  payout,
  isBusy,
  onOpenContact,
}: PayoutProps & { onOpenContact: () => void }) {
  // The bank fields sit in a nested `account` object and the others lie flat beside it. They are
  // split here because `field` can only patch a flat key.
  const { account, ...values } = payout.form.values
  // Builds the shared props of a flat text field. `field('payout_phone')` reads that value and, on
  // typing, sends a patch with that one key, so the other fields stay as they were.
  const field = (name: keyof typeof values) => ({
    value: values[name],
    onChange: (value: string) => payout.change({ [name]: value }),
    autoComplete: 'off',
    spellCheck: false,
  })
  // The patch replaces `account` as a whole, so the current fields are spread in first. Without
  // that, typing an account number would drop the chosen bank.
  const changeAccount = (fields: Partial<typeof account>) =>
    payout.change({ account: { ...account, ...fields } })
  // Feeds a hint that only warns and blocks nothing here. An empty field shows no hint, "TL9"
  // shows none, and "0x9" or a lowercase "t9" shows the warning.
  const tron = values.payout_usdt_tron
  return (
    <Form form={payout.form}>
      <Intro title="Datos de Retiro">
        Estos datos se usarán para prellenar tus solicitudes de retiro de fuegos. Puedes cambiarlos
        en cualquier momento.
      </Intro>
      <NoWayForCodes code={payout.code} onOpenContact={onOpenContact} />
      <RecordNotes read={payout.read} isRestored={payout.form.isRestored && !payout.awaitsCode} />
      {/* Closed until the record has been read: choosing a bank empties the account number, and
          a save would then delete the stored one. */}
      <fieldset
        disabled={payout.isRunning || !payout.read.isSuccess}
        className="grid min-w-0 gap-3"
      >
        <div className="grid grid-cols-[5fr_6fr] gap-3">
          <TextField label="Cédula" placeholder="V12345678" {...field('payout_cedula')} />
          <TextField
            label="Teléfono"
            type="tel"
            placeholder="+58412..."
            {...field('payout_phone')}
          />
        </div>
        <SelectField
          label="Banco"
          placeholder="Selecciona un banco…"
          options={PAYOUT_BANK_OPTIONS}
          value={account.payout_bank_code}
          onChange={(code) =>
            changeAccount({ payout_bank_code: code, payout_bank_name: bankNameOf(code) })
          }
        />
        <TextField
          label="Número de Cuenta Bancaria"
          inputMode="numeric"
          placeholder="0102..."
          autoComplete="off"
          spellCheck={false}
          value={account.payout_bank_account}
          onChange={(payout_bank_account) => changeAccount({ payout_bank_account })}
        />
        <TextField
          label="Billetera USDT (TRON)"
          placeholder="TL..."
          hint={
            tron !== '' &&
            !tron.startsWith('T') && (
              <span className="text-coin">Las direcciones TRON empiezan con T</span>
            )
          }
          {...field('payout_usdt_tron')}
        />
      </fieldset>
      {payout.saved && <EarlierWithdrawals saved={payout.saved} />}
      <Verification {...{ payout, isBusy }} />
    </Form>
  )
}

/**
 * Shows the step that is due: the button that requests a code, or the code field with its two
 * buttons. It stands outside the fieldset above, so it has to disable its own buttons.
 */
function Verification({ payout, isBusy }: PayoutProps) {
  const { form, code, read, isRunning } = payout
  // The order matters: `isBusy` and `disabled` come after the spread so that they win over the
  // form's own values. `canSend` carries the condition of the step, which is a changed form before
  // the code is requested and exactly `CODE_LENGTH` characters after it.
  const button = (canSend: boolean) => ({
    ...form.submitButton,
    isBusy: isRunning,
    disabled: isBusy || !read.isSuccess || !canSend,
  })
  return (
    <div className={BOX}>
      <div>
        <h4 className="flex items-center gap-2 font-semibold">
          <ShieldCheck className="size-5 text-accent" />
          Verificación requerida
        </h4>
        <p className="mt-1 text-note text-soft">
          Para cambiar tus datos de retiro, necesitas verificar tu identidad con un código OTP.
        </p>
      </div>
      {payout.awaitsCode ? (
        <>
          <CodeField
            isOneTimeCode
            autoFocus
            label="Código OTP (6 dígitos)"
            value={code.code}
            onChange={code.setCode}
          />
          <ButtonPair>
            <Button look="quiet" disabled={isRunning} onClick={payout.dropCode}>
              Cancelar
            </Button>
            <Button {...button(code.code.length === CODE_LENGTH)}>
              {isRunning ? 'Verificando...' : 'Verificar y Guardar'}
            </Button>
          </ButtonPair>
        </>
      ) : (
        <Button {...button(form.isChanged)}>
          {isRunning ? 'Enviando...' : 'Solicitar código OTP'}
        </Button>
      )}
    </div>
  )
}
