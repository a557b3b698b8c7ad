/*
 * Offers a user whose session has expired the ways to sign in again to the same account. The
 * dialog shows them as long as the session still names a user, and WaysBackIn builds the choices
 * from that record. The password form is always there, while Telegram, Google and SMS depend on
 * the account and on where the page runs. Nothing here closes the dialog after a sign-in: that is
 * up to the isOpen prop.
 */
import { type FormEvent, useState } from 'react'
import { isInSocialApp } from '@/core/inApp'
import { renewalPath } from '@/core/session/googleReturn'
import { useAuth } from '@/core/session/session'
import { isLinkedHere, telegramWebApp } from '@/core/session/telegram'
import type { User } from '@/core/session/user'
import { Button } from '@/ui/Button'
import { PasswordField } from '@/ui/fields/TextField'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { GoogleButton } from './GoogleButton'
import { useGoogleSignIn } from './googleSignIn'
import { TelegramMark } from './marks'
import { PhoneWay } from './PhoneWay'

/** Signs in again over an open form. There is no close button, because leaving loses what was typed below. */
export function RenewalDialog({ isOpen, onLeave }: { isOpen: boolean; onLeave: () => void }) {
  const { user } = useAuth()
  return (
    <Dialog isOpen={isOpen} title="Tu sesión venció">
      {/* This dialog may stand inside a payment's form, which must not be sent with it. */}
      <div className="grid gap-4" onSubmit={(event) => event.stopPropagation()}>
        {user && <WaysBackIn user={user} onLeave={onLeave} />}
      </div>
    </Dialog>
  )
}

function WaysBackIn({ user, onLeave }: { user: User; onLeave: () => void }) {
  const { loading, loginWithCredentials, loginWithTelegram } = useAuth()
  const [password, setPassword] = useState('')
  // Swaps the SMS button for PhoneWay. If the phone's account turns out to need Google, this goes
  // back to false where the Google button is shown; elsewhere the user is sent out by onLeave, as
  // Google can't be used from here.
  const [isByPhone, setIsByPhone] = useState(false)
  // Held here and not in PhoneWay, so the typed digits outlast its removal when isByPhone goes
  // back to false.
  const [code, setCode] = useState('')
  const [isAtGoogle, setIsAtGoogle] = useState(false)
  // Google allows no sign-in inside Telegram or other applications, so a hint takes the place of
  // its button there.
  const isTurnedAway = telegramWebApp() !== null || isInSocialApp()
  // The path is made from the user's id, so that useGoogleReturn can compare it with the account
  // that comes back. A different account gets an error, and its session isn't stored.
  const google = useGoogleSignIn(renewalPath(user.id))

  const signIn = async (event: FormEvent) => {
    event.preventDefault()
    // The name comes from the expired session and can't be edited, so this form can't switch to
    // another account.
    const result = await loginWithCredentials(user.username, password)
    // This failure gets its own message, because typing again can't help an account that has no
    // password.
    if (!result.success && result.needs_password_setup) {
      toast.error('Tu cuenta no tiene contraseña. Entra de otra forma.')
    }
  }

  return (
    <>
      <p className="text-soft">
        Entra de nuevo como <b className="text-ink">@{user.username}</b> y sigue donde estabas. Lo
        que escribiste no se pierde.
      </p>
      <form onSubmit={(event) => void signIn(event)} className="grid gap-3">
        <input hidden readOnly name="username" autoComplete="username" value={user.username} />
        <PasswordField
          label="Tu contraseña"
          data-first-focus
          value={password}
          onChange={setPassword}
        />
        <Button type="submit" isBusy={loading}>
          {loading ? 'Iniciando...' : 'Acceder'}
        </Button>
      </form>
      {isLinkedHere(user) && (
        <Button
          look="quiet"
          icon={<TelegramMark />}
          disabled={loading}
          onClick={() => void loginWithTelegram()}
        >
          Telegram
        </Button>
      )}
      {google.isAvailable && !isTurnedAway && (
        <GoogleButton
          onClick={() => {
            // The sign-in goes on outside this page, so the text below tells the user which
            // account to choose and to come back.
            setIsAtGoogle(true)
            // Nothing may be awaited before this call: the new tab has to open during the press,
            // or the browser may block it.
            void google.startBeside()
          }}
        />
      )}
      {google.isAvailable && isTurnedAway && (
        <p className="text-note text-soft">
          Con Google no puedes entrar desde aquí: usa otra de tus formas.
        </p>
      )}
      {isAtGoogle && (
        <p role="status" className="text-note text-soft">
          Elige en Google la cuenta de @{user.username} y vuelve a esta pantalla.
        </p>
      )}
      {user.phone && isByPhone && (
        <PhoneWay
          phone={user.phone}
          code={code}
          onCode={setCode}
          onGoogleNeeded={() =>
            google.isAvailable && !isTurnedAway ? setIsByPhone(false) : onLeave()
          }
        />
      )}
      {user.phone && !isByPhone && (
        <Button look="quiet" onClick={() => setIsByPhone(true)}>
          Usar un código por SMS
        </Button>
      )}
      <Button look="plain" onClick={onLeave}>
        Salir y entrar de otra forma
      </Button>
    </>
  )
}
