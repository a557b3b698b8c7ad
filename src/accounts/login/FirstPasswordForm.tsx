/*
 * Collects a first password and a security question, saves them with one write, and turns the
 * answer into a session. The submit handler compares the two password entries before it starts the
 * write. The write posts the form; if the outcome is unknown or the answer is 409, it tries an
 * ordinary sign-in with the new password instead. Both paths end in the same success handler,
 * which stores the session before it tells the parent.
 */
import { type FormEvent, useState } from 'react'
import { isOutcomeUnknown, statusOf } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import type { SignInAnswer } from '@/core/session/user'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { PasswordField, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { PasswordlessAccount } from './ChallengeStep'

/**
 * The keys are also the names of the request's fields, because the whole form is spread into the
 * body. Renaming one here changes what is sent.
 */
const EMPTY = {
  new_password: '',
  new_password_confirm: '',
  security_question: '',
  security_answer: '',
}

/**
 * The fallback sign-in sets success itself, so that both answers pass the same test in onSuccess.
 */
type FirstSignIn = SignInAnswer & { success?: boolean }

/** Sets the first password of an account without one, and signs its owner in. */
export function FirstPasswordForm({
  account: { user_id, username },
  onSignedIn,
}: {
  account: PasswordlessAccount
  onSignedIn: () => void
}) {
  const { persistSession } = useAuth()
  const [form, setForm] = useState(EMPTY)
  const setup = useWrite({
    send: () =>
      orFoundInPlace<FirstSignIn>(
        http.post(
          '/api/auth/setup-first-password',
          // Trimmed, as a reset compares the answer without outer blanks.
          { user_id, username, ...form, security_answer: form.security_answer.trim() },
        ),
        async () => {
          // Signs in with the password just typed, so the fallback tests whether this very
          // password is the one in place.
          const own = { email: username, password: form.new_password }
          const quietly = { __suppress403Toast: true }
          const answer = await http.post<SignInAnswer>('/api/auth/login-email', own, quietly)
          return { ...answer, success: true }
        },
        // After a lost answer the account may have its password, and a second try is refused with 409.
        (error) => isOutcomeUnknown(error) || statusOf(error) === 409,
      ),
    refreshes: { nothingBecause: 'a sign-in reads everything anew' },
    failure: 'Error al configurar contraseña',
    onSuccess: ({ success, token, user }) => {
      // Without a true success no session is stored and the parent isn't told.
      if (!success) return
      persistSession(token, user)
      onSignedIn()
    },
  })
  const submitFirstPassword = (event: FormEvent) => {
    event.preventDefault()
    // The entries are compared before the write, so a mismatch sends nothing.
    if (form.new_password === form.new_password_confirm) void setup.run()
    else toast.error('Las contraseñas no coinciden')
  }
  const field = (name: keyof typeof EMPTY, label: string) => ({
    label,
    isLabelHidden: true,
    placeholder: label,
    value: form[name],
    // Replaces one key in a copy of the form, so the other three entries are kept.
    onChange: (text: string) => setForm({ ...form, [name]: text }),
  })

  return (
    <form onSubmit={submitFirstPassword} className="grid gap-4">
      <h2 className="text-title">Configura tu acceso</h2>
      <input hidden readOnly name="username" autoComplete="username" value={username} />
      <PasswordField
        {...field('new_password', 'Nueva Contraseña')}
        autoComplete="new-password"
        autoFocus
      />
      <PasswordField
        {...field('new_password_confirm', 'Confirmar Contraseña')}
        autoComplete="new-password"
      />
      <TextField {...field('security_question', 'Pregunta de Seguridad')} autoComplete="off" />
      <TextField {...field('security_answer', 'Respuesta de Seguridad')} autoComplete="off" />
      <Button type="submit" isWide isBusy={setup.isRunning}>
        {setup.isRunning ? 'Guardando...' : 'Comenzar ahora'}
      </Button>
    </form>
  )
}
