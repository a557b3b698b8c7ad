/*
 * Keeps the signed-in user in React state and in storage, and shares both with the screens through
 * a context. A sign-in by password, registration, Telegram or app link ends in `persistSession`,
 * which stores the token, then the user, and then updates the list of saved accounts. On mount,
 * one effect installs the hooks for the HTTP layer and checks the stored session; `loading` stays
 * true until that check ends. Logging out and switching accounts change the storage first and then
 * load a new page, which starts from what is stored.
 */
import { useQueryClient } from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  Suspense,
  useContext,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react'
import { toast } from '@/ui/toast'
import { isNativeShell } from './environment'
import {
  type BackendError,
  getBackendErrorMessage,
  HttpFailure,
  logFailure,
  showFailure,
} from './failures'
import { decodeGoogleUser, readGoogleReturn } from './googleReturn'
import { apiPath, type AppVersionInfo, http, setSessionHooks } from './http'
import { lazyPart } from './lazyPart'
import { checkNativeVersion, onAppLink } from './android/nativeStart'
import { readReferral } from './referral'
import {
  forgetAccount,
  readSavedAccounts,
  saveAccount,
  type SavedAccount,
} from './session/savedAccounts'
import { sitePath } from './sitePaths'
import { readStored, writeStored } from './storage'
import { checkStoredSession, clearStoredSession } from './session/storedSession'
import { telegramWebApp } from './telegram'
import {
  isPlatformOwner,
  normalizeRoles,
  normalizeUser,
  type ProfileAnswer,
  profileRecord,
  registrationFieldErrors,
  type User,
  type UserRecord,
} from './user'

interface SignInAnswer {
  token: string
  user: UserRecord
  message?: string
}

/**
 * A refused sign-in comes back as this value rather than as a rejected promise, because the
 * sign-in methods catch their own errors.
 */
type Failed = { success: false; error: string }
/**
 * The optional `undefined` lets a caller read `needs_password_setup` on either kind of failure,
 * and TypeScript tells the two apart by it.
 */
export type CredentialsResult =
  | { success: true; user: User }
  | (Failed & { needs_password_setup?: undefined })
  | {
      success: false
      needs_password_setup: true
      user_id: string
      username: string
      has_security_answer: boolean
    }
export type RegisterResult =
  | { success: true; user: User }
  | (Failed & { fieldErrors: Record<string, string> })

export interface Registration {
  username: string
  email: string
  password: string
  ref?: string
}

interface Session {
  user: User | null
  /** True until the stored session is checked, and while a sign-in runs. */
  loading: boolean
  loginWithTelegram: () => Promise<{ success: true } | Failed>
  loginWithCredentials: (identifier: string, password: string) => Promise<CredentialsResult>
  persistSession: (token: string, user: UserRecord) => User
  register: (form: Registration) => Promise<RegisterResult>
  logout: () => Promise<void>
  updateUser: (user: UserRecord) => User
  refreshUser: () => Promise<User | null>
  hasRole: (name: string) => boolean
  isAdmin: () => boolean
  isMavo: () => boolean
  savedAccounts: SavedAccount[]
  switchAccount: (account: SavedAccount) => void
  removeSavedAccount: (id: string) => void
  refreshSavedAccounts: () => void
}

/** Nobody stays signed in on a shared phone because the network hangs. */
const SIGN_OUT_PATIENCE_MS = 5000

const UpdateRequiredModal = lazyPart(() =>
  import('./android/UpdateRequiredModal').then((m) => m.UpdateRequiredModal),
)

/**
 * The null default stands for a missing provider, which `useAuth` turns into an error instead of
 * an empty session.
 */
const SessionContext = createContext<Session | null>(null)

export function useAuth(): Session {
  const session = useContext(SessionContext)
  if (!session) throw new Error('useAuth must be used within AuthProvider')
  return session
}

export function AuthProvider({ children }: { children: ReactNode }) {
  const queryClient = useQueryClient()
  const [user, setUser] = useState<User | null>(null)
  const [loading, setLoading] = useState(true)
  const [savedAccounts, setSavedAccounts] = useState(readSavedAccounts)
  const [update, setUpdate] = useState<AppVersionInfo | null>(null)
  // A ref, because the hook that reads it is created once on mount and must answer at once; it
  // would see state only as it was in the first render.
  const isUpdateDemanded = useRef(false)
  /** Whose data the query cache may hold, also after their session has expired. */
  const lastUserId = useRef<string | null>(null)

  const refreshSavedAccounts = () => setSavedAccounts(readSavedAccounts())

  // Returns the normalized user because `user` itself changes only with the next render. The id
  // goes into `lastUserId` here, so a later sign-in can tell whether somebody else has come.
  const updateUser = (record: UserRecord) => {
    const normalized = normalizeUser(record)
    writeStored('user', normalized)
    lastUserId.current = normalized.id
    setUser(normalized)
    return normalized
  }

  const persistSession = (token: string, record: UserRecord) => {
    // An empty token leaves the stored one in place.
    if (token) writeStored('token', token)
    // Must be read before `updateUser`, which overwrites it. If "7" was here and "8" signs in, all
    // queries are reset; if "7" returns after an expired session, `user` is null and the queries
    // are only invalidated.
    const before = lastUserId.current
    const signedIn = updateUser(record)
    // What was read for the one before must not show for the next. What a visitor saw may stay
    // until it is read again, and with it the screen on which they signed in.
    if (before && before !== signedIn.id) void queryClient.resetQueries()
    else if (!user) void queryClient.invalidateQueries()
    saveAccount(signedIn, token)
    refreshSavedAccounts()
    return signedIn
  }

  // The `finally` ends the loading state after a failure too; otherwise the screens would wait
  // forever.
  const whileLoading = async <T,>(work: () => Promise<T>): Promise<T> => {
    setLoading(true)
    try {
      return await work()
    } finally {
      setLoading(false)
    }
  }

  const loginWithTelegram: Session['loginWithTelegram'] = () =>
    whileLoading(async () => {
      try {
        const initData = telegramWebApp()?.initData
        // Thrown into the `catch` below, so that opening the page outside Telegram is logged and
        // shown like a refusal by the server.
        if (!initData) throw new Error('Telegram WebApp no disponible')
        const answer = await http.post<SignInAnswer>('/api/auth/login-telegram', {
          initData,
          ref: readReferral(),
        })
        persistSession(answer.token, answer.user)
        toast.success('¡Bienvenido a TARVOQOR!')
        return { success: true }
      } catch (error) {
        logFailure('Telegram:', error)
        showFailure(error, 'Error al iniciar sesión')
        return { success: false, error: getBackendErrorMessage(error, 'Error al iniciar sesión') }
      }
    })

  const loginWithCredentials: Session['loginWithCredentials'] = (identifier, password) =>
    whileLoading(async () => {
      try {
        // A refusal may only mean that a first password is due, which the page itself tells.
        const answer = await http.post<SignInAnswer>(
          '/api/auth/login-email',
          { email: identifier, password },
          { __suppress403Toast: true },
        )
        const signedIn = persistSession(answer.token, answer.user)
        toast.success('¡Bienvenido a TARVOQOR!')
        return { success: true, user: signedIn }
      } catch (error) {
        // Without an HTTP answer, as when the network fails, the body is an empty object: both
        // checks below are then false and the error is shown as usual.
        const body: BackendError = (error instanceof HttpFailure && error.body) || {}
        // Either sign is enough. This case returns before `showFailure`, so the user sees no error
        // message for it.
        if (body.code === 'NEEDS_PASSWORD_SETUP' || body.needs_password_setup === true) {
          return {
            success: false,
            needs_password_setup: true,
            user_id: String(body.user_id),
            username: String(body.username),
            has_security_answer: Boolean(body.has_security_answer),
          }
        }
        showFailure(error, 'Error al iniciar sesión')
        return { success: false, error: getBackendErrorMessage(error, 'Error al iniciar sesión') }
      }
    })

  const register: Session['register'] = ({ username, email, password, ref }) =>
    whileLoading(async () => {
      try {
        const answer = await http.post<SignInAnswer>('/api/auth/register', {
          username,
          email,
          password,
          ruvoToken: readStored('ruvo_token') ?? undefined,
          ref: ref?.trim() || null,
        })
        const signedIn = persistSession(answer.token, answer.user)
        // Cleared only after success: a registration that was refused sends the same value again
        // on the next try.
        writeStored('ruvo_token', null)
        toast.success(answer.message || '¡Registro exitoso!')
        return { success: true, user: signedIn }
      } catch (error) {
        const message = getBackendErrorMessage(error, 'Error al registrar usuario')
        // For errors other than `HttpFailure`, both `status` and `body` are undefined, and the
        // field errors rest on the message alone.
        const { status, body } = error instanceof HttpFailure ? error : {}
        showFailure(error, 'Error al registrar usuario')
        return {
          success: false,
          error: message,
          fieldErrors: registrationFieldErrors(status, body, message),
        }
      }
    })

  const refreshUser = async () => {
    // Noted before the request. If another account has signed in by the time the answer arrives,
    // the tokens differ and the old profile is dropped instead of replacing the new user.
    const token = readStored('token')
    try {
      if (!user) throw new Error('nobody is signed in')
      const profile = await http.get<ProfileAnswer>(apiPath`/api/profile/${user.id}`)
      if (readStored('token') !== token) return null
      // An answer without a list of roles keeps those known so far; an empty list does replace
      // them.
      const roles = Array.isArray(profile.roles) ? normalizeRoles(profile.roles) : user.roles
      return updateUser(profileRecord(profile, user, roles, profile.wallet_address))
    } catch (error) {
      logFailure('Error refreshing user:', error)
      return null
    }
  }

  // A failed or timed-out request is only logged, and the local session is cleared regardless. The
  // full page load then discards what is in memory, such as the query cache.
  const logout = async () => {
    try {
      const signal = AbortSignal.timeout(SIGN_OUT_PATIENCE_MS)
      await http.post('/api/auth/logout', undefined, { signal })
    } catch (error) {
      logFailure('Logout error:', error)
    }
    clearStoredSession()
    setUser(null)
    window.location.assign('/login')
  }

  const switchAccount = (account: SavedAccount) => {
    // An entry without an id or a token can't start a session, so the current one stays untouched.
    if (!account.id || !account.token) return
    writeStored('token', account.token)
    writeStored('user', {
      id: account.id,
      username: account.username || '',
      display_name: account.display_name || account.username || '',
      avatar_url: account.avatar_url ?? null,
    })
    // The start-up check of the new page completes the user.
    window.location.reload()
  }

  const removeSavedAccount = (id: string) => {
    forgetAccount(id)
    refreshSavedAccounts()
  }

  const hasRole = (name: string) => user?.roles.includes(name) ?? false
  const isMavo = () => hasRole('mavo') || isPlatformOwner(user)
  // Roles build on each other: with only `mavo`, both checks are true; with only `admin`, `isMavo`
  // is false unless the user is the platform's owner. With nobody signed in, `hasRole` is false.
  const isAdmin = () => hasRole('admin') || isMavo()

  // An effect event, since the listener is registered once on mount but `persistSession` must see
  // the current `user`.
  const handleAppLink = useEffectEvent((address: string) => {
    try {
      const params = readGoogleReturn(address)
      const token = params?.get('token')
      const record = params?.get('user')
      // Addresses that carry no complete sign-in are ignored without a message.
      if (!params || !token || !record) return
      persistSession(token, decodeGoogleUser(record))
      toast.success('¡Bienvenido a TARVOQOR!')
      window.location.assign(sitePath(params.get('next')) ?? '/lobby')
    } catch (error) {
      logFailure('Google:', error)
      toast.error('Error al procesar el inicio de sesión con Google')
    }
  })

  useEffect(() => {
    setSessionHooks({
      openUpdateDialog: (info) => {
        // True only for the first demand, so the caller can tell it from repeats. Later details
        // are merged over the known ones.
        const isNew = !isUpdateDemanded.current
        isUpdateDemanded.current = true
        setUpdate((known) => ({ ...known, ...info }))
        return isNew
      },
      // Leaves `lastUserId` as it is, so that the cache is still reset if somebody else signs in
      // next.
      onSessionExpired: () => setUser(null),
    })
    const stopListening = isNativeShell ? onAppLink((address) => handleAppLink(address)) : undefined
    void checkStoredSession().then((checked) => {
      // A sign-in that finished meanwhile is newer than what was stored.
      lastUserId.current ??= checked?.id ?? null
      setUser((current) => current ?? checked)
      setLoading(false)
    })
    void checkNativeVersion()
    return () => {
      setSessionHooks(undefined)
      stopListening?.()
    }
  }, [])

  // The `Suspense` surrounds only the update dialog: while its code loads, the page below stays
  // visible.
  return (
    <SessionContext
      value={{
        user,
        loading,
        loginWithTelegram,
        loginWithCredentials,
        persistSession,
        register,
        logout,
        updateUser,
        refreshUser,
        hasRole,
        isAdmin,
        isMavo,
        savedAccounts,
        switchAccount,
        removeSavedAccount,
        refreshSavedAccounts,
      }}
    >
      {children}
      {update && (
        <Suspense>
          <UpdateRequiredModal update={update} />
        </Suspense>
      )}
    </SessionContext>
  )
}
