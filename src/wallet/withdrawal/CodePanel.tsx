/*
 * Renders the step of a form in which a one-time code is typed. The text and the state of the code
 * live in the `OneTimeCode` object that is passed in, so the panel keeps none itself: typing goes
 * to `code.setCode`, and giving up goes to `code.cancel`.
 */
import type { ReactNode } from 'react'
import { CODE_LENGTH, type OneTimeCode } from '@/accounts/useOneTimeCode'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/fields/CodeField'

/** Takes the code that was sent to the user; its main button submits the form around it. */
export function CodePanel({
  code,
  isWithdrawing,
  children,
}: {
  code: OneTimeCode
  /**
   * While it is true, the main button is busy and Cancelar is disabled, so the step can't be given
   * up under a running withdrawal.
   */
  isWithdrawing: boolean
  /** Describes what the code will confirm. */
  children: ReactNode
}) {
  return (
    <section
      aria-label="Verificación de seguridad"
      className="grid gap-3 rounded-card border border-accent bg-raised p-4"
    >
      <h3 className="text-section">Verificación de seguridad</h3>
      {children}
      <CodeField
        isOneTimeCode
        autoFocus
        label={`Ingresa el código OTP de 6 dígitos enviado a tu ${code.channelName}.`}
        value={code.code}
        onChange={code.setCode}
      />
      <Button
        type="submit"
        disabled={code.code.length < CODE_LENGTH}
        isBusy={code.isRunning || isWithdrawing}
      >
        {isWithdrawing ? 'Procesando...' : 'Verificar y Confirmar'}
      </Button>
      <Button look="plain" size="small" disabled={isWithdrawing} onClick={code.cancel}>
        Cancelar
      </Button>
    </section>
  )
}
