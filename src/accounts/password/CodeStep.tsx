/*
 * Takes the typed code, checks it with the back end, and hands it to the parent once it is
 * accepted. Two writes share the step: the check itself, and the request for a new code, which is
 * offered when the countdown reaches zero. The parent holds the details of the sent code, so the
 * countdown and the channel's name follow the sent prop. Submitting the form and pressing the
 * button both go through verifyOtpCode.
 */
import { Clock, ShieldCheck } from 'lucide-react'
import { useState } from 'react'
import { formatCountdown, useTimeLeft } from '@/core/dates/countdown'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { CodeField } from '@/ui/fields/CodeField'
import { DialogActions } from '@/ui/overlays/Dialog'
import { CHANNEL_NAMES, verifyCode } from '../oneTimeCode'
import { type SentCode, useCodeRequest } from './codeRequest'

/**
 * Used by the write and for the error at the field, so both fall back to the same words.
 */
const FAILURE = 'Error al verificar código'

/** Takes the code that was sent. An expired one can still be tried: the back end decides. */
export function CodeStep({
  sent,
  onSentAgain,
  onVerified,
  onBack,
}: {
  sent: SentCode
  onSentAgain: (sent: SentCode) => void
  onVerified: (code: string) => void
  onBack: () => void
}) {
  const [code, setCode] = useState('')
  // Changes only at an attempt to verify, so a half-typed code isn't called an error.
  const [isTooShort, setIsTooShort] = useState(false)
  // In milliseconds: from 60_000 down the timer turns red, and at 0 the button for a new code
  // appears.
  const left = useTimeLeft(sent.endsAt)
  const request = useCodeRequest(onSentAgain)
  const verification = useWrite({
    send: async (typed: string) => {
      const answer = await verifyCode(typed)
      // An answer counts as a refusal unless valid is exactly true. Throwing turns it into a
      // failure of the write, so onVerified isn't called.
      if (answer?.valid !== true) throw new Error(answer?.message || 'Código inválido')
    },
    refreshes: { nothingBecause: 'it only checks' },
    success: 'Código verificado correctamente',
    failure: FAILURE,
    // Passes on the code that was checked, not the field's state, which may have changed during
    // the request.
    onSuccess: (_, typed) => onVerified(typed),
  })
  const verifyOtpCode = () => {
    // Five digits set the error and send nothing; six clear it and start the check.
    setIsTooShort(code.length < 6)
    if (code.length === 6) void verification.run(code)
  }
  // The field has room for one error: a code that is too short comes first, then a failed request
  // for a new code, then a failed check.
  const error = isTooShort
    ? 'Ingresa el código de 6 dígitos'
    : (request.error ?? (verification.error && getBackendErrorMessage(verification.error, FAILURE)))
  // Blocks the request for a new code while a check or another request is running.
  const isBusy = request.isRunning || verification.isRunning

  return (
    <form
      className="grid gap-4"
      onSubmit={(event) => {
        event.preventDefault()
        verifyOtpCode()
      }}
    >
      <CodeField
        label={`Ingresa el código de 6 dígitos enviado por ${CHANNEL_NAMES[sent.channel]}`}
        isOneTimeCode
        autoFocus
        value={code}
        onChange={setCode}
        error={error}
      />
      <div className="flex min-h-11 items-center justify-between gap-3">
        <span
          role="timer"
          className={cx(
            'flex items-center gap-2',
            left <= 60_000 ? 'font-bold text-bad' : 'text-soft',
          )}
        >
          <Clock className="size-4" /> {formatCountdown(left)}
        </span>
        {left === 0 && (
          <Button
            look="plain"
            size="small"
            disabled={isBusy}
            onClick={() => void request.run(sent.channel)}
          >
            Solicitar nuevo código
          </Button>
        )}
      </div>
      <DialogActions>
        <Button look="quiet" className="max-w-24" onClick={onBack}>
          Atrás
        </Button>
        {/* Not a submit button: if that is disabled, Enter can't say what is missing. */}
        <Button
          icon={<ShieldCheck />}
          disabled={code.length < 6 || request.isRunning}
          isBusy={verification.isRunning}
          onClick={verifyOtpCode}
        >
          {verification.isRunning ? 'Verificando...' : 'Verificar Código'}
        </Button>
      </DialogActions>
    </form>
  )
}
