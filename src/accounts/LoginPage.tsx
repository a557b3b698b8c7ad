import { useEffect, useState } from 'react'
import { Link, Navigate, useSearchParams } from 'react-router'
import { lazyPart } from '@/core/lazyPart'
import { MountOnOpen } from '@/core/MountOnOpen'
import { paths } from '@/core/paths'
import { captureReferral } from '@/core/referral'
import { useAuth } from '@/core/session'
import { APP_VERSION, SITE_SLOGAN } from '@/core/settings'
import { sitePath } from '@/core/sitePaths'
import { Card } from '@/ui/Card'
import { Emblem, EntryFrame } from './entry/EntryFrame'
import planet from './entry/planet.webp'
import { ChallengeStep, type LoginForm, type PasswordlessAccount } from './login/ChallengeStep'
import { FirstPasswordForm } from './login/FirstPasswordForm'
import { useGoogleReturn, useGoogleSignIn } from './login/googleSignIn'
import { IdentifierStep } from './login/IdentifierStep'
import type { LoginChallenge } from './login/loginChallenge'

const PasswordModal = lazyPart(() => import('./PasswordModal').then((m) => m.PasswordModal))

/** Signs a visitor in by whichever way the account has, and sends them where they wanted to go. */
export function LoginPage() {
  const { user, loginWithTelegram } = useAuth()
  const [params] = useSearchParams()
  const next = params.get('next')
  const target = sitePath(next) ?? paths.lobby
  const ref = params.get('ref')?.trim() || undefined
  const isAddingAccount = params.get('switch_account') === '1'

  const [form, setForm] = useState<LoginForm>({ identifier: '', password: '', code: '' })
  const [challenge, setChallenge] = useState<LoginChallenge | null>(null)
  const [passwordless, setPasswordless] = useState<PasswordlessAccount | null>(null)
  const [hasSignedIn, setHasSignedIn] = useState(false)
  const [isPasswordLater, setIsPasswordLater] = useState(false)

  const onForm = (change: Partial<LoginForm>) => setForm((typed) => ({ ...typed, ...change }))
  const onSignedIn = () => {
    setHasSignedIn(true)
    setIsPasswordLater(false)
  }
  const signInWithTelegram = async () => {
    const { success } = await loginWithTelegram()
    if (success) onSignedIn()
  }
  const google = useGoogleSignIn(target, ref)
  useGoogleReturn(onSignedIn)
  useEffect(() => captureReferral(ref ?? null), [ref])

  // Whoever adds an account is signed in already, and only moves on with the new one.
  const isThrough = user !== null && (hasSignedIn || !isAddingAccount)
  if (isThrough && !user.must_change_password) return <Navigate replace to={target} />

  return (
    <EntryFrame still={planet} video={['/assets/planetaqor1.webm']}>
      <header className="text-center">
        <Emblem />
        <h1 className="mt-4 text-figure">TARVOQOR</h1>
        <p className="mt-1 text-white/80">{SITE_SLOGAN}</p>
      </header>
      <Card className="grid gap-5 p-6 text-ink">
        {passwordless ? (
          <FirstPasswordForm account={passwordless} onSignedIn={onSignedIn} />
        ) : challenge ? (
          <ChallengeStep
            {...{ challenge, form, onForm, onSignedIn }}
            onBack={() => setChallenge(null)}
            onPasswordNeeded={setPasswordless}
            isGoogleAvailable={google.isAvailable}
            startGoogle={google.start}
          />
        ) : (
          <IdentifierStep
            identifier={form.identifier}
            onIdentifier={(identifier) => onForm({ identifier })}
            onChallenge={setChallenge}
            onTelegram={() => void signInWithTelegram()}
            onGoogle={google.isAvailable ? () => void google.start() : undefined}
          />
        )}
      </Card>
      <footer className="grid gap-4 text-center">
        <p>
          ¿No tienes cuenta?{' '}
          <Link to={paths.register(next ? target : undefined)} className="font-semibold underline">
            Regístrate
          </Link>
        </p>
        <p className="text-note text-white/70">TARVOQOR v{APP_VERSION}</p>
      </footer>
      <MountOnOpen isOpen={isThrough && !isPasswordLater} onClose={() => setIsPasswordLater(true)}>
        <PasswordModal
          isOpen={isThrough && !isPasswordLater}
          onClose={() => setIsPasswordLater(true)}
        />
      </MountOnOpen>
    </EntryFrame>
  )
}
