/*
 * Registers a new account and then moves on to the page that was wanted, or to the games. The
 * address supplies that page, a referral and whether a signed-in user is adding another account.
 * Each field is validated while it is typed, and all of them once more on submit, before
 * `register` is called. Errors found here and errors from the server end up in the same `errors`
 * state, which marks the fields and disables the button.
 */
import { ArrowLeft } from 'lucide-react'
import { type SubmitEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { Link, Navigate, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { sitePath } from '@/core/links/sitePaths'
import { readReferral } from '@/core/session/referral'
import { useAuth } from '@/core/session/session'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PasswordField, TextField } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import { Emblem, EntryFrame } from './entry/EntryFrame'
import horizon from './entry/horizon.webp'
import { MathCaptcha } from './register/MathCaptcha'
import {
  loginLink,
  REGISTRATION_FIELDS,
  type RegistrationField,
  validateRegisterField,
} from './register/registration'

type FieldErrors = Partial<Record<RegistrationField, string>>

/**
 * The browser plays the first source it supports, so the order is a preference: WebM first, then
 * MP4. The frame derives each type from the file's ending, as in `video/webm`.
 */
const VIDEO = ['/assets/registrovid.webm', '/assets/registrovid.mp4']
const BADGES = [
  ['🔒', 'Seguro'],
  ['⚡', 'Rápido'],
  ['🎮', 'Divertido'],
]

/** Creates an account with a user name, an e-mail and a password. */
export function RegisterPage() {
  const { user, loading, register } = useAuth()
  const [params] = useSearchParams()
  const next = params.get('next')
  const target = sitePath(next) ?? paths.games
  // `||` rather than `??`, so that a blank `ref=` in the address, which trims to an empty string,
  // still falls back to the remembered referral.
  const ref = params.get('ref')?.trim() || readReferral()
  const isAddingAccount = params.get('switch_account') === '1'
  // The wanted page is passed on only if the address named one. Without `next`, the login link
  // doesn't carry the games page as if it had been asked for.
  const login = loginLink(ref, next ? target : undefined, isAddingAccount)

  const [texts, setTexts] = useState({ username: '', email: '', password: '' })
  const [errors, setErrors] = useState<FieldErrors>({})
  const [isHuman, setIsHuman] = useState(false)
  // Needed when an account is added: `user` is set from the start there, so only this flag tells
  // that the new registration went through.
  const [hasRegistered, setHasRegistered] = useState(false)
  // Looks at the values, not the keys, because a field that was found correct keeps its key in
  // `errors`.
  const hasErrors = REGISTRATION_FIELDS.some((name) => errors[name])

  // A user who adds an account is signed in already: they move on only with the new one.
  if (user && (hasRegistered || !isAddingAccount)) return <Navigate replace to={target} />

  const submitRegistration = async (event: SubmitEvent<HTMLFormElement>) => {
    event.preventDefault()
    // Taken before the `await`: React clears `currentTarget` after the event was handled, and
    // `show` may run again once the server has answered.
    const form = event.currentTarget
    const found: FieldErrors = Object.fromEntries(
      REGISTRATION_FIELDS.map((name) => [name, validateRegisterField(name, texts[name])]),
    )
    const show = (wrong: FieldErrors) => {
      // Without `flushSync` the new errors would be rendered only later, and the search below
      // would miss fields that have just become invalid.
      flushSync(() => setErrors(wrong))
      // Moves the focus to the first error: the pressed button is disabled until it is corrected.
      form.querySelector<HTMLElement>('[aria-invalid=true]')?.focus()
    }
    show(found)
    if (!isHuman) return toast.error('Por favor resuelve el CAPTCHA')
    // `hasErrors` comes from the render this handler belongs to, not from `found`. It covers
    // fields that were typed wrongly; those never touched are still empty and are caught by the
    // next check.
    if (hasErrors) return toast.error('Por favor corrige los errores en el formulario')
    if (REGISTRATION_FIELDS.some((name) => !texts[name])) {
      return toast.error('Por favor completa todos los campos requeridos')
    }
    const result = await register({ ...texts, ref: ref ?? undefined })
    // Only sets the flag. The redirect follows from the next render in which `user` is set too.
    // After a failure, the server's message for a field replaces the one found here.
    if (result.success) setHasRegistered(true)
    else show({ ...found, ...result.fieldErrors })
  }
  const field = (name: RegistrationField) => ({
    name,
    value: texts[name],
    error: errors[name],
    // Validating on each change also removes a server error from this field as soon as its text is
    // edited, which can enable the button again.
    onChange: (text: string) => {
      setTexts({ ...texts, [name]: text })
      setErrors({ ...errors, [name]: validateRegisterField(name, text) })
    },
  })

  return (
    <EntryFrame still={horizon} video={VIDEO}>
      <Link to={login} className="flex min-h-11 items-center gap-2 justify-self-start">
        <ArrowLeft className="size-5" /> Volver al inicio
      </Link>
      <header className="text-center">
        <Emblem />
        <h1 className="mt-4 text-title">Crear Cuenta</h1>
        <p className="mt-1 text-white/80">Únete a TARVOQOR</p>
      </header>
      <Card className="p-6 text-ink">
        <form onSubmit={(event) => void submitRegistration(event)} className="grid gap-4">
          <TextField
            {...field('username')}
            label="Usuario *"
            placeholder="Elige un nombre de usuario"
            autoComplete="username"
            autoCapitalize="none"
            spellCheck={false}
          />
          <TextField
            {...field('email')}
            type="email"
            label="Correo Electrónico *"
            placeholder="maria@ejemplo.com"
            autoComplete="email"
          />
          <PasswordField
            {...field('password')}
            label="Contraseña *"
            placeholder="Mínimo 6 caracteres"
            autoComplete="new-password"
          />
          <MathCaptcha onValidate={setIsHuman} />
          <Button type="submit" isWide isBusy={loading} disabled={!isHuman || hasErrors}>
            {loading ? 'Registrando...' : 'Crear Cuenta'}
          </Button>
        </form>
      </Card>
      <p className="text-center">
        ¿Ya tienes cuenta?{' '}
        <Link to={login} className="font-semibold underline">
          Inicia Sesión
        </Link>
      </p>
      <ul className="flex justify-center gap-6 text-note text-white/80">
        {BADGES.map(([sign, text]) => (
          <li key={text}>
            <span aria-hidden>{sign}</span> {text}
          </li>
        ))}
      </ul>
    </EntryFrame>
  )
}
