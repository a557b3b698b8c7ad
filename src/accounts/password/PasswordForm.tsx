/*
 * Collects a new password, checks it in the browser and sends it together with the verified code,
 * if there is one. Typing goes into `texts` and clears the message of that field; submitting runs
 * `passwordErrors` over all three texts, and only an empty result starts the write. When the write
 * is refused or its outcome is unknown, `isPassword` asks the back end whether the new password
 * already applies. On success a pending duty to change the password is lifted in the session
 * before the parent hears of it.
 */
import { KeyRound } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { PasswordField } from '@/ui/fields/TextField'
import { DialogActions } from '@/ui/overlays/Dialog'
import { type PasswordErrors, passwordErrors, type PasswordTexts } from './passwordErrors'

/**
 * With no code, no field is shown for `current_password`, so it stays empty and the rule that old
 * and new must differ is skipped.
 */
const EMPTY: PasswordTexts = { current_password: '', new_password: '', new_password_confirm: '' }

const isPassword = async (userId: string, password: string) => {
  const path = apiPath`/api/profile/${userId}/check-password`
  const answer = await http.post<{ valid?: boolean }>(
    path,
    { password },
    { __suppress403Toast: true },
  )
  // Strict comparison, so an answer without `valid` counts as no match.
  return answer.valid === true
}

/** Changes the password with a verified code. Without a code it sets the first one. */
export function PasswordForm({
  code,
  onSaved,
  onCancel,
}: {
  code?: string
  onSaved: () => void
  onCancel: () => void
}) {
  // Only a missing code means a first password; an empty string would still count as a change.
  const isChange = code !== undefined
  const { user, updateUser } = useAuth()
  const [texts, setTexts] = useState(EMPTY)
  const [errors, setErrors] = useState<PasswordErrors>({})
  const save = useWrite({
    // The check in place needs `user!.id`, so the form presumes a signed-in user. An error without
    // a status becomes 0, which is neither 401 nor 403.
    send: () =>
      orFoundInPlace<unknown>(
        http.put(
          '/api/auth/change-password',
          { ...texts, otp_code: code },
          { __suppress403Toast: true },
        ),
        () => isPassword(user!.id, texts.new_password),
        // After a lost answer the old password is wrong and the code used up, so a second try is refused.
        (error) => isOutcomeUnknown(error) || [401, 403].includes(statusOf(error) ?? 0),
      ),
    refreshes: { nothingBecause: 'no read shows a password' },
    success: isChange
      ? 'Contraseña actualizada correctamente'
      : '¡Contraseña establecida correctamente!',
    failure: 'Error al cambiar contraseña',
    onSuccess: () => {
      // The profile doesn't tell whether a change is still required.
      if (user?.must_change_password) updateUser({ ...user, must_change_password: false })
      onSaved()
    },
  })
  const submitPasswordChange = (event: FormEvent) => {
    event.preventDefault()
    // This dialog may stand inside another form, which must not be sent.
    event.stopPropagation()
    // The fresh result is kept in `found` because `errors` changes only with the next render. With
    // "new12" typed twice, `found` has one key and nothing is sent.
    const found = passwordErrors(texts)
    setErrors(found)
    if (Object.keys(found).length === 0) void save.run()
  }
  const field = (name: keyof PasswordTexts, label: string, placeholder: string) => ({
    label,
    placeholder,
    autoComplete: name === 'current_password' ? 'current-password' : 'new-password',
    value: texts[name],
    error: errors[name],
    onChange: (text: string) => {
      setTexts({ ...texts, [name]: text })
      // Only the message of the edited field goes. After a mismatch, correcting `new_password`
      // leaves the message under the confirmation until the next submit.
      setErrors({ ...errors, [name]: undefined })
    },
  })

  return (
    <form onSubmit={submitPasswordChange} className="grid gap-4">
      <input hidden readOnly name="username" autoComplete="username" value={user?.username ?? ''} />
      {isChange ? (
        <>
          <PasswordField
            {...field('current_password', 'Contraseña Actual', '••••••••')}
            hint="¿La olvidaste? Déjala vacía."
            autoFocus
          />
          <PasswordField {...field('new_password', 'Nueva Contraseña', 'Mínimo 6 caracteres')} />
          <PasswordField
            {...field(
              'new_password_confirm',
              'Confirmar Nueva Contraseña',
              'Repite la nueva contraseña',
            )}
          />
        </>
      ) : (
        <>
          <Notice title="Primera vez">
            Establece una contraseña para proteger tu cuenta. Podrás cambiarla cuando quieras.
          </Notice>
          <PasswordField
            {...field('new_password', 'Contraseña', 'Mínimo 6 caracteres')}
            autoFocus
          />
          <PasswordField
            {...field('new_password_confirm', 'Confirmar Contraseña', 'Repite la contraseña')}
          />
        </>
      )}
      <DialogActions>
        <Button look="quiet" disabled={save.isRunning} onClick={onCancel}>
          Cancelar
        </Button>
        <Button type="submit" icon={<KeyRound />} isBusy={save.isRunning}>
          {isChange
            ? save.isRunning
              ? 'Actualizando...'
              : 'Actualizar'
            : save.isRunning
              ? 'Estableciendo...'
              : 'Establecer'}
        </Button>
      </DialogActions>
    </form>
  )
}
