/*
 * Sends the typed password to the backend and lets the caller's step go on only after a clear yes.
 * `confirm` checks the input and starts `check`, whose outcome either runs the caller's callbacks
 * or becomes an error in the form. If the account has no password yet, the form offers a second
 * dialog to set one; after that, the user returns here and still has to confirm with it.
 */
import { KeyRound } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { getBackendErrorMessage, HttpFailure, isTokenError } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { PasswordField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'

const PasswordModal = lazyPart(() => import('./PasswordModal').then((m) => m.PasswordModal))

export interface PasswordConfirmModalProps {
  isOpen: boolean
  onClose: () => void
  /**
   * Runs before `onClose`, once the password is verified. It doesn't receive the password.
   */
  onSuccess: () => void
  /** The end of the sentence "necesitas confirmar tu contraseña para …". */
  action?: string
}

/** Asks for the password again before a step that only the account's owner may take. */
export const PasswordConfirmModal = ({ isOpen, ...form }: PasswordConfirmModalProps) => (
  <Dialog isOpen={isOpen} title="Confirmar Contraseña" onClose={form.onClose}>
    <ConfirmForm {...form} />
  </Dialog>
)

const WRONG = 'Contraseña incorrecta'

function ConfirmForm({
  onClose,
  onSuccess,
  action = 'esta acción',
}: Omit<PasswordConfirmModalProps, 'isOpen'>) {
  const { user, refreshUser } = useAuth()
  const [password, setPassword] = useState('')
  const [error, setError] = useState<string | null>(null)
  // Set by the backend's answer, not known beforehand. It is kept apart from `isSettingOne`, so
  // closing the second dialog without setting a password leaves the button in place for another
  // try.
  const [lacksPassword, setLacksPassword] = useState(false)
  const [isSettingOne, setIsSettingOne] = useState(false)

  const check = useWrite({
    // `user!` relies on `confirm`, which calls `run` only when there is a user.
    send: async (typed: string) => {
      const answer = await http.post<{ valid?: boolean }>(
        apiPath`/api/profile/${user!.id}/check-password`,
        { password: typed },
        { __suppress403Toast: true },
      )
      // A successful response isn't enough: `{}`, `{ valid: false }` and an empty answer all
      // throw, and so count as failures. Only exactly `true` passes.
      if (answer?.valid !== true) throw new Error(WRONG)
    },
    refreshes: { nothingBecause: 'it only checks' },
    success: 'Contraseña verificada',
    failure: null,
    onSuccess: () => {
      onSuccess()
      onClose()
    },
    // The order matters. A missing password is checked before the status, so an answer with 403
    // and `requiresPasswordCreation` offers to set one instead of saying 'No autorizado'.
    onFailure: (failure) => {
      // Other errors, such as the one thrown in `send`, have neither status nor body here, so they
      // pass by the first two branches.
      const { status, body } = failure instanceof HttpFailure ? failure : {}
      if (body?.requiresPasswordCreation) {
        setLacksPassword(true)
        setError('Debes establecer una contraseña primero')
        toast.error('Por seguridad, establece una contraseña desde "Cambiar Contraseña"')
      } else if (status === 403) {
        setError('No autorizado para verificar esta contraseña')
      } else if (isTokenError(body?.error)) {
        // An ended session isn't the fault of the typed text, so the field gets no error.
        toast.error('Tu sesión venció')
        // This call itself never ends a session. Another one does, and leads to the sign-in.
        void refreshUser()
      } else {
        const text = getBackendErrorMessage(failure, {
          refused: WRONG,
          otherwise: 'No se pudo verificar la contraseña',
        })
        setError(text)
        toast.error(text)
      }
    },
  })

  const confirm = (event: FormEvent) => {
    event.preventDefault()
    // This dialog may stand inside another form, which must not be sent.
    event.stopPropagation()
    // Clears the former error first; a check below may set a new one, and the last call wins. With
    // an empty field the user sees 'Ingresa tu contraseña' and no request is sent.
    setError(null)
    if (!password) setError('Ingresa tu contraseña')
    else if (!user) setError('Error: Usuario no identificado')
    else void check.run(password)
  }

  // Doesn't call `onSuccess`: setting a password doesn't count as confirming it. The field is
  // emptied, because what was typed before belongs to the refused attempt.
  const onPasswordSet = () => {
    setIsSettingOne(false)
    setLacksPassword(false)
    setPassword('')
    setError(null)
  }

  // The second dialog stands beside the form, not within it, so that a submit inside that dialog
  // doesn't reach `confirm`.
  return (
    <>
      <form onSubmit={confirm} className="grid gap-4">
        <p className="text-soft">
          Por seguridad, necesitas confirmar tu contraseña para <b className="text-ink">{action}</b>
          .
        </p>
        <input
          hidden
          readOnly
          name="username"
          autoComplete="username"
          value={user?.username ?? ''}
        />
        <PasswordField
          label="Contraseña Actual"
          placeholder="••••••••"
          autoFocus
          value={password}
          onChange={setPassword}
          error={error}
        />
        {lacksPassword && (
          <Button look="quiet" icon={<KeyRound />} onClick={() => setIsSettingOne(true)}>
            Establecer Contraseña
          </Button>
        )}
        <DialogActions>
          <Button look="quiet" disabled={check.isRunning} onClick={onClose}>
            Cancelar
          </Button>
          <Button type="submit" isBusy={check.isRunning}>
            {check.isRunning ? 'Verificando...' : 'Confirmar'}
          </Button>
        </DialogActions>
      </form>
      <MountOnOpen isOpen={isSettingOne} onClose={() => setIsSettingOne(false)}>
        <PasswordModal
          isOpen={isSettingOne}
          onClose={() => setIsSettingOne(false)}
          onFirstPasswordSet={onPasswordSet}
        />
      </MountOnOpen>
    </>
  )
}
