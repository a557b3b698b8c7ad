import { Suspense, useEffect, useEffectEvent, useState } from 'react'
import { Link, Navigate, useLocation, useNavigate, useSearchParams } from 'react-router'
import { timeHere } from '@/core/dates/backendClock'
import { isInApp } from '@/core/inApp'
import { paths } from '@/core/links/paths'
import { sitePath } from '@/core/links/sitePaths'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { readLoginNote, writeLoginNote } from '@/core/session/loginNote'
import { captureReferral, readReferral } from '@/core/session/referral'
import { type SavedAccount, useAuth } from '@/core/session/session'
import type { User } from '@/core/session/user'
import { APP_VERSION, SITE_SLOGAN } from '@/core/settings'
import { Notice } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { PageSpinner } from '@/ui/Spinner'
import { useTimeout } from '@/ui/useTimeout'
import { Emblem, EntryFrame } from './entry/EntryFrame'
import planet from './entry/planet.webp'
import { awaitedSms } from './login/awaitedSms'
import { ChallengeStep, type LoginForm, type PasswordlessAccount } from './login/ChallengeStep'
import { useGoogleReturn, useGoogleSignIn } from './login/googleSignIn'
import { IdentifierStep } from './login/IdentifierStep'
import type { LoginChallenge } from './login/loginChallenge'
import { DeletedNotice, ExpiredNotice, UnconfirmedNotice } from './login/SessionNotices'

// Loaded on demand, because few users sign in without a password, or with a temporary one.
const FirstPasswordForm = lazyPart(() =>
  import('./login/FirstPasswordForm').then((m) => m.FirstPasswordForm),
)
const ChangeStillDue = lazyPart(() =>
  import('./password/ChangeStillDue').then((m) => m.ChangeStillDue),
)
const SecondAccount = lazyPart(() => import('./login/SecondAccount').then((m) => m.SecondAccount))
const PasswordModal = lazyPart(() => import('./PasswordModal').then((m) => m.PasswordModal))

/** What the history keeps along with the address. */
interface LoginState {
  /** The name of the account that must sign in again, from the account switcher. A reset adds its notice. */
  username?: string
  notice?: string
  /** The second step has its own entry in the history, so that Back returns to the name. */
  isVerifying?: boolean
}

const DAY_MS = 86_400_000
/** Whether Telegram's sign-in has just created this account, as it does for users who linked none. */
const isJustMade = ({ email, phone, created_at }: User) =>
  !email && !phone && Math.abs(Date.now() - timeHere(created_at)) < DAY_MS

/** Signs a visitor in by any way that the account has, and leads them where they wanted to go. */
export function LoginPage() {
  const { user, loginWithTelegram } = useAuth()
  const [params] = useSearchParams()
  const navigate = useNavigate()
  const chosen = useLocation().state as LoginState | null
  const isVerifying = Boolean(chosen?.isVerifying)
  const [expiry] = useState(readLoginNote)
  const next = params.get('next') ?? expiry?.returnTo
  const target = sitePath(next) ?? paths.lobby
  const ref = params.get('ref')?.trim() || undefined
  const isAddingAccount = params.get('switch_account') === '1'
  const promised = next ? target : undefined
  const registerPath = paths.register(promised, isAddingAccount)

  // An SMS that was awaited before a reload belongs to the second step. An application that the
  // phone has ended begins at the first one.
  const mayAwaitSms = isVerifying || (isInApp() && !chosen?.username)
  const [sms] = useState(() => (mayAwaitSms ? awaitedSms().read() : null))
  const [form, setForm] = useState<LoginForm>({
    identifier: sms?.identifier ?? chosen?.username ?? expiry?.username ?? '',
    password: '',
    code: '',
  })
  const [challenge, setChallenge] = useState<LoginChallenge | null>(sms?.challenge ?? null)
  const [passwordless, setPasswordless] = useState<PasswordlessAccount | null>(null)
  const [hasSignedIn, setHasSignedIn] = useState(false)
  const [isByTelegram, setIsByTelegram] = useState(false)
  const [isPasswordLater, setIsPasswordLater] = useState(false)

  const onForm = (change: Partial<LoginForm>) => setForm((typed) => ({ ...typed, ...change }))
  const onSignedIn = () => {
    setHasSignedIn(true)
    setIsPasswordLater(false)
  }
  const signInWithTelegram = async () => {
    setIsByTelegram(true)
    const { success } = await loginWithTelegram()
    if (success) onSignedIn()
  }
  const verify = (found: LoginChallenge) => {
    setChallenge(found)
    setPasswordless(null)
    // After a reload the second step asks for the name again, so its entry in the history is replaced.
    void navigate(
      { search: `?${params}` },
      { state: { ...chosen, isVerifying: true }, replace: isVerifying },
    )
  }
  const google = useGoogleSignIn(target, ref ?? readReferral() ?? undefined)
  useGoogleReturn(onSignedIn)
  useEffect(() => captureReferral(ref ?? null), [ref])

  // A user who must change their password counts as just signed in, also after a reload.
  if (user?.must_change_password && !hasSignedIn) setHasSignedIn(true)
  // A user who adds an account is signed in already: they move on only with the new one.
  const isThrough = user !== null && (hasSignedIn || !isAddingAccount)
  const goOnWithSms = useEffectEvent(() => {
    if (sms && !isVerifying && !isThrough) verify(sms.challenge)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the history is outside React's state
  useEffect(() => goOnWithSms(), [])
  // The session may also have been renewed in another tab.
  useEffect(() => {
    if (isThrough) writeLoginNote(null)
  }, [isThrough])
  // A return from Google is handled before anybody moves on.
  const isReturning = params.has('google_callback')
  const mustChange = isThrough && Boolean(user.must_change_password)
  const mayHaveAnother = isThrough && isByTelegram && isJustMade(user)
  const goToOldAccount = () => {
    setHasSignedIn(false)
    void navigate(paths.addAccount(paths.myTelegram), {
      state: { notice: 'Entra en tu cuenta de siempre. Después vinculas allí tu Telegram.' },
    })
  }
  if (isThrough && !mustChange && !isReturning && !mayHaveAnother) {
    return isVerifying ? <OneStepBack /> : <Navigate replace to={target} />
  }

  return (
    <EntryFrame still={planet} video={['/assets/planetaqor1.webm']}>
      <header className="text-center">
        <Emblem />
        <h1 className="mt-4 text-figure wrap-anywhere">TARVOQOR</h1>
        <p className="mt-1 text-white/80">{SITE_SLOGAN}</p>
      </header>
      <Card className="grid grid-cols-1 gap-5 p-6 text-ink">
        {expiry &&
          !user &&
          !isVerifying &&
          (expiry.isDeleted ? <DeletedNotice /> : <ExpiredNotice />)}
        {target.startsWith(paths.giftLink('')) && !user && !isVerifying && (
          <Notice tone="good">Entra o regístrate para recibir tu regalo</Notice>
        )}
        {chosen?.notice && !isThrough && <Notice tone="good">{chosen.notice}</Notice>}
        <UnconfirmedNotice />
        {mayHaveAnother ? (
          <Suspense>
            <SecondAccount
              username={user.username}
              onReturn={goToOldAccount}
              onStay={() => setIsByTelegram(false)}
            />
          </Suspense>
        ) : mustChange ? (
          <Suspense>
            <ChangeStillDue onChange={() => setIsPasswordLater(false)} />
          </Suspense>
        ) : isVerifying && passwordless ? (
          <Suspense fallback={<PageSpinner />}>
            <FirstPasswordForm account={passwordless} onSignedIn={onSignedIn} />
          </Suspense>
        ) : isVerifying && challenge ? (
          <ChallengeStep
            {...{ challenge, form, onForm, onSignedIn, registerPath }}
            isCodeSent={challenge === sms?.challenge}
            resetPath={paths.resetPassword(promised, isAddingAccount)}
            onBack={() => {
              // The step closes at once: a second tap must not leave the login.
              setChallenge(null)
              void navigate(-1)
            }}
            onPasswordNeeded={setPasswordless}
            isGoogleAvailable={google.isAvailable}
            startGoogle={google.start}
          />
        ) : (
          <IdentifierStep
            identifier={form.identifier}
            onIdentifier={(identifier) => {
              onForm({ identifier })
              // The former name's ways in are dropped, because Forward leads back to them.
              setChallenge(null)
              setPasswordless(null)
              // The former number was wrong: its code arrives elsewhere.
              awaitedSms().write(null)
            }}
            onChallenge={verify}
            onTelegram={() => void signInWithTelegram()}
            onGoogle={google.isAvailable ? () => void google.start() : undefined}
          />
        )}
      </Card>
      <footer className="grid gap-4 text-center">
        {!user && <OpenAccounts onDead={(identifier) => onForm({ identifier })} />}
        {user && isAddingAccount && (
          <Link to={target} className="font-semibold underline">
            Seguir como @{user.username}
          </Link>
        )}
        {!isThrough && (
          <p>
            ¿No tienes cuenta?{' '}
            <Link to={registerPath} className="font-semibold underline">
              Regístrate
            </Link>
          </p>
        )}
        <p className="text-note text-white/70">TARVOQOR v{APP_VERSION}</p>
      </footer>
      <MountOnOpen isOpen={mustChange && !isPasswordLater} onClose={() => setIsPasswordLater(true)}>
        <PasswordModal
          isOpen={mustChange && !isPasswordLater}
          onClose={() => setIsPasswordLater(true)}
        />
      </MountOnOpen>
    </EntryFrame>
  )
}

/**
 * The accounts that are still open here. A phone that was lent leads its owner back in without a password.
 */
function OpenAccounts({ onDead }: { onDead: (username: string) => void }) {
  const { savedAccounts, switchAccount, refreshSavedAccounts, loading } = useAuth()
  const goOn = async (account: SavedAccount) => {
    if ((await switchAccount(account)) !== 'needs-sign-in') return
    refreshSavedAccounts()
    onDead(account.isBySms ? '' : account.username)
  }
  return savedAccounts
    .filter(({ token }) => token)
    .map((account) => (
      <button
        key={account.id}
        type="button"
        disabled={loading}
        className="min-h-11 font-semibold underline"
        onClick={() => void goOn(account)}
      >
        Seguir como @{account.username}
      </button>
    ))
}

/** Leaves the second step's entry first, so that the login doesn't stay in the history. */
function OneStepBack() {
  const navigate = useNavigate()
  useTimeout(0, () => void navigate(-1))
  return null
}
