/*
 * Takes what the visitor types, asks the back end about it, and hands the resulting challenge to
 * the parent. The typed text lives in the parent and comes back as a prop, so this step holds no
 * more than the state of the check. Telegram and Google skip the check and go straight to the
 * parent's callbacks.
 */
import { ArrowRight } from 'lucide-react'
import type { FormEvent } from 'react'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { IdentifierCheck } from '../records'
import { type LoginChallenge, loginChallenge } from './loginChallenge'
import { GoogleMark, TelegramMark } from './marks'

/** Asks for a name, e-mail or phone. The back end knows how that account can sign in. */
export function IdentifierStep({
  identifier,
  onIdentifier,
  onChallenge,
  onTelegram,
  onGoogle,
}: {
  identifier: string
  onIdentifier: (identifier: string) => void
  onChallenge: (challenge: LoginChallenge) => void
  onTelegram: () => void
  /** Absent if Google can't be used. */
  onGoogle?: () => void
}) {
  // This is the session's own loading state, not that of the check: it disables the Telegram
  // button, while the check shows on the submit button.
  const { loading } = useAuth()
  const check = useWrite({
    // The text is passed as an argument, so that onSuccess gets the text that was checked, even if
    // the field has changed since.
    send: (typed: string) =>
      http.post<IdentifierCheck>('/api/auth/check-identifier', { identifier: typed }),
    refreshes: { nothingBecause: 'it only checks' },
    failure: 'Error al verificar usuario',
    // For "0414 555 01 00" with the phoneFormat "+584145550100", the challenge carries the second
    // form. Without a phoneFormat it carries the text as typed.
    onSuccess: (answer, typed) => onChallenge(loginChallenge(typed, answer)),
  })
  const checkIdentifier = (event: FormEvent) => {
    event.preventDefault()
    // An empty field sends no request and gets a toast that says what to enter.
    if (identifier) void check.run(identifier)
    else toast.error('Ingresa tu usuario, email o teléfono')
  }

  return (
    <>
      <form onSubmit={checkIdentifier} className="grid gap-4">
        <h2 className="text-title">Bienvenido</h2>
        <TextField
          label="Usuario, Email o Teléfono"
          isLabelHidden
          placeholder="Usuario, Email o Teléfono"
          name="username"
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          enterKeyHint="next"
          autoFocus
          value={identifier}
          onChange={onIdentifier}
        />
        <Button type="submit" isWide icon={<ArrowRight />} isBusy={check.isRunning}>
          {check.isRunning ? 'Verificando...' : 'Siguiente'}
        </Button>
      </form>
      <Divider>O continúa con</Divider>
      <div className="flex flex-wrap gap-3 *:flex-1">
        <Button look="quiet" icon={<TelegramMark />} disabled={loading} onClick={onTelegram}>
          Telegram
        </Button>
        <Button look="quiet" icon={<GoogleMark />} disabled={!onGoogle} onClick={onGoogle}>
          Google
        </Button>
      </div>
    </>
  )
}

const Divider = ({ children }: { children: string }) => (
  <div className="flex items-center gap-3 text-note text-faint before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
    {children}
  </div>
)
