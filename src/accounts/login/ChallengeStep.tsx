/*
 * Shows the second step of a login, where the challenge for the typed identifier decides which
 * ways to sign in appear. A password form, a notice about an unknown name, an SMS code and a
 * Google button each depend on its flags. What is typed lives in the parent's `form` and changes
 * through `onForm`, so it outlasts this step. Each way reports a success through `onSignedIn` or
 * hands over to Google.
 */
import type { FormEvent } from 'react'
import { Link } from 'react-router'
import { useAuth } from '@/core/session/session'
import { Notice } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { PasswordField } from '@/ui/fields/TextField'
import { takeLostFocus } from '@/ui/takeLostFocus'
import { awaitedSms } from './awaitedSms'
import { GoogleButton } from './GoogleButton'
import type { LoginChallenge } from './loginChallenge'
import { PhoneWay } from './PhoneWay'

/** What the visitor has typed. It is kept when the step changes. */
export interface LoginForm {
  identifier: string
  password: string
  code: string
}

/**
 * Identifies an account that can't sign in with a password until one has been set up. It is taken
 * from the login result.
 */
export interface PasswordlessAccount {
  user_id: string
  username: string
}

/**
 * Shared by the whole step and its password form: `ChallengeStep` takes out its own props and
 * passes the rest on as `step`.
 */
interface StepProps {
  challenge: LoginChallenge
  form: LoginForm
  /**
   * Takes only the fields that changed, so the receiver has to merge them: `{ code }` must leave
   * the identifier and the password as they are.
   */
  onForm: (change: Partial<LoginForm>) => void
  onSignedIn: () => void
  startGoogle: () => Promise<void>
  /** Leads to the password reset and, like `registerPath`, on to the page that was wanted. */
  resetPath: string
}

/** Offers the ways to sign in that the account has. */
export function ChallengeStep({
  onBack,
  onPasswordNeeded,
  isGoogleAvailable,
  isCodeSent,
  registerPath,
  ...step
}: StepProps & {
  onBack: () => void
  onPasswordNeeded: (account: PasswordlessAccount) => void
  /**
   * When false, the Google button still shows but is disabled, so the visitor can see that this
   * way exists.
   */
  isGoogleAvailable: boolean
  /** Whether an SMS was sent before a reload. */
  isCodeSent: boolean
  registerPath: string
}) {
  const { loading } = useAuth()
  // This `identifier` is the challenge's own and goes to the SMS part and the notice. The text the
  // visitor typed is `step.form.identifier`, which labels the way back and is noted for a reload.
  const { identifier, is_new, is_phone, methods } = step.challenge
  return (
    <>
      <div className="grid justify-items-start gap-1">
        <button
          type="button"
          onClick={onBack}
          className="-my-2 min-h-11 max-w-full truncate text-accent hover:underline"
        >
          ← Cambiar {step.form.identifier}
        </button>
        {/* Takes the focus, because "Siguiente" is gone and there may be no password field. */}
        <h2 ref={takeLostFocus} tabIndex={-1} className="text-title outline-none">
          Verifica tu acceso
        </h2>
      </div>
      {methods.password && <PasswordWay {...step} onPasswordNeeded={onPasswordNeeded} />}
      {is_new && !is_phone && (
        <UnknownName name={identifier} onCorrect={onBack} registerPath={registerPath} />
      )}
      {methods.otp && (
        <PhoneWay
          phone={identifier}
          isNew={is_new}
          wasSent={isCodeSent}
          onSent={() =>
            awaitedSms().write({
              identifier: step.form.identifier,
              challenge: step.challenge,
            })
          }
          code={step.form.code}
          onCode={(code) => step.onForm({ code })}
          onSignedIn={step.onSignedIn}
          onGoogleNeeded={() => void step.startGoogle()}
        />
      )}
      {methods.google && !methods.password && (
        <div className="grid gap-3">
          <p className="text-soft">Inicia sesión con tu cuenta de Google vinculada</p>
          <GoogleButton
            loading={loading}
            disabled={!isGoogleAvailable}
            onClick={() => void step.startGoogle()}
          />
        </div>
      )}
    </>
  )
}

/**
 * Signs in with the typed identifier and password. The identifier was entered a step earlier, so
 * the form repeats it in a hidden field.
 */
function PasswordWay({
  form,
  onForm,
  onSignedIn,
  onPasswordNeeded,
  resetPath,
}: StepProps & { onPasswordNeeded: (account: PasswordlessAccount) => void }) {
  const { loading, loginWithCredentials } = useAuth()
  const signIn = async (event: FormEvent) => {
    // Keeps the browser from submitting the form itself, which would reload the page and lose what
    // was typed.
    event.preventDefault()
    const result = await loginWithCredentials(form.identifier, form.password)
    // An account without a password is no plain failure: its result carries the id and the user
    // name that the parent needs to go on with setting one up. After any other failure the form
    // simply stays, with the password still in it.
    if (result.success) onSignedIn()
    else if (result.needs_password_setup) onPasswordNeeded(result)
  }
  return (
    <form onSubmit={(event) => void signIn(event)} className="grid gap-3">
      {/* Tells password managers which account this is. */}
      <input hidden readOnly name="username" autoComplete="username" value={form.identifier} />
      <PasswordField
        label="Tu contraseña"
        isLabelHidden
        placeholder="Tu contraseña"
        name="password"
        autoFocus
        value={form.password}
        onChange={(password) => onForm({ password })}
      />
      <Button type="submit" isWide isBusy={loading}>
        {loading ? 'Iniciando...' : 'Acceder'}
      </Button>
      <Link to={resetPath} className="text-center text-accent hover:underline">
        ¿Olvidaste tu contraseña?
      </Link>
    </form>
  )
}

/** For a name without an account: it was mistyped, or has yet to be registered. It can't get an SMS. */
function UnknownName({
  name,
  onCorrect,
  registerPath,
}: {
  name: string
  /**
   * The same action as the link above the title: back to the identifier, which stays in the form
   * and can be corrected there.
   */
  onCorrect: () => void
  registerPath: string
}) {
  return (
    <div className="grid gap-3">
      <Notice
        tone="warning"
        title={<span className="wrap-anywhere">No encontramos la cuenta «{name}»</span>}
      >
        El código por SMS solo llega a un número de teléfono.
      </Notice>
      <div className="grid grid-cols-2 gap-3 *:px-3">
        <Button look="quiet" onClick={onCorrect}>
          Corregir
        </Button>
        <Link to={registerPath} className={buttonClass()}>
          Crear cuenta
        </Link>
      </div>
    </div>
  )
}
