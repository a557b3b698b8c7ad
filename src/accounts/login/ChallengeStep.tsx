import { MessageSquareText } from 'lucide-react'
import type { FormEvent } from 'react'
import { Link } from 'react-router'
import { toast } from '@/ui/toast'
import { http } from '@/core/http'
import { paths } from '@/core/paths'
import { useAuth } from '@/core/session'
import type { UserRecord } from '@/core/user'
import { useWrite } from '@/core/useWrite'
import { Button } from '@/ui/Button'
import { CodeField } from '@/ui/CodeField'
import { PasswordField } from '@/ui/TextField'
import { GoogleButton } from './GoogleButton'
import type { LoginChallenge } from './loginChallenge'

/** What the visitor has typed; it stays while the steps change. */
export interface LoginForm {
  identifier: string
  password: string
  code: string
}

export interface PasswordlessAccount {
  user_id: string
  username: string
}

interface StepProps {
  challenge: LoginChallenge
  form: LoginForm
  onForm: (change: Partial<LoginForm>) => void
  onSignedIn: () => void
  startGoogle: () => Promise<void>
}

/** Offers the ways in that the person behind the identifier has. */
export function ChallengeStep({
  onBack,
  onPasswordNeeded,
  isGoogleAvailable,
  ...step
}: StepProps & {
  onBack: () => void
  onPasswordNeeded: (account: PasswordlessAccount) => void
  isGoogleAvailable: boolean
}) {
  const { loading } = useAuth()
  const { methods } = step.challenge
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
        <h2 className="text-title">Verifica tu acceso</h2>
      </div>
      {methods.password && <PasswordWay {...step} onPasswordNeeded={onPasswordNeeded} />}
      {methods.otp && <PhoneWay {...step} />}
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

function PasswordWay({
  form,
  onForm,
  onSignedIn,
  onPasswordNeeded,
}: StepProps & { onPasswordNeeded: (account: PasswordlessAccount) => void }) {
  const { loading, loginWithCredentials } = useAuth()
  const signIn = async (event: FormEvent) => {
    event.preventDefault()
    const result = await loginWithCredentials(form.identifier, form.password)
    if (result.success) onSignedIn()
    else if (result.needs_password_setup) onPasswordNeeded(result)
  }
  return (
    <form onSubmit={(event) => void signIn(event)} className="grid gap-3">
      {/* Password managers look here for whose password it is. */}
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
      <Link to={paths.resetPassword} className="text-center text-accent hover:underline">
        ¿Olvidaste tu contraseña?
      </Link>
    </form>
  )
}

type PhoneAnswer = { token?: string; user?: UserRecord; requiresGoogleLink?: boolean }

function PhoneWay({ challenge, form, onForm, onSignedIn, startGoogle }: StepProps) {
  const { persistSession } = useAuth()
  const phone = challenge.identifier
  const request = useWrite({
    send: () => http.post('/api/auth/otp/phone/request', { phone }),
    refreshes: { nothingBecause: 'no read shows a code' },
    success: 'Código OTP enviado por SMS',
    failure: 'Error al enviar OTP',
  })
  const verification = useWrite({
    send: (code: string) =>
      http.post<PhoneAnswer>('/api/auth/otp/phone/verify-login', { phone, code }),
    refreshes: { nothingBecause: 'a sign-in reads everything anew' },
    failure: { refused: 'Código inválido o expirado', otherwise: 'No se pudo verificar el código' },
    onSuccess: ({ token, user, requiresGoogleLink }) => {
      if (token && user) {
        persistSession(token, user)
        onSignedIn()
      } else if (requiresGoogleLink) {
        toast.success('Teléfono verificado. Ahora vincula tu cuenta de Google.')
        void startGoogle()
      }
    },
  })
  const verifyPhoneOtp = () => {
    if (form.code.length === 6) void verification.run(form.code)
    else toast.error('Ingresa el código de 6 dígitos')
  }

  return (
    <form
      className="grid gap-3"
      onSubmit={(event) => {
        event.preventDefault()
        verifyPhoneOtp()
      }}
    >
      <p className="text-soft">
        {challenge.is_new
          ? 'Este número es nuevo. Verifica para registrarte.'
          : 'O usa un código de seguridad enviado a tu teléfono.'}
      </p>
      <Button
        isWide
        look="quiet"
        icon={<MessageSquareText />}
        isBusy={request.isRunning}
        onClick={() => void request.run()}
      >
        {request.isRunning ? 'Enviando...' : 'Recibir código por SMS'}
      </Button>
      <CodeField
        label="Código de 6 dígitos"
        isLabelHidden
        placeholder="Código de 6 dígitos"
        isOneTimeCode
        value={form.code}
        onChange={(code) => onForm({ code })}
      />
      {/* Not a submit button: disabled, it would keep Enter from telling what is missing. */}
      <Button
        isWide
        disabled={form.code.length < 6}
        isBusy={verification.isRunning}
        onClick={verifyPhoneOtp}
      >
        Confirmar Código
      </Button>
    </form>
  )
}
