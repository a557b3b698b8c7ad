import { createContext, type ReactNode, useContext, useState } from 'react'
import { endPush } from '@/core/device/endPush'
import { UpdateDemand } from '@/core/device/UpdateDemand'
import { appQueryClient } from '@/core/net/queryClient'
import { giveUpThePage } from '@/ui/overlays/unsavedWork'
import {
  forgetSession,
  removeAccount,
  signOut,
  type SwitchOutcome,
  switchTo,
} from './account/changeAccount'
import { roleChecks } from './account/roles'
import { forgetToken, readSavedAccounts, type SavedAccount } from './account/savedAccounts'
import {
  type CredentialsResult,
  type PersistSession,
  type RegisterResult,
  type Registration,
  signInWithCredentials,
  signInWithTelegram,
  signUp,
  type TelegramResult,
} from './account/signIn'
import { useAppLinks } from './account/useAppLinks'
import { useHeldUser } from './account/useHeldUser'
import { writeLoginNote } from './loginNote'
import { tabUserId } from './storedSession'
import type { User, UserRecord } from './user'

export { hasSession } from './storedSession'
export type { SavedAccount }

interface Session {
  user: User | null
  /** True until the stored session is checked, and while a sign-in runs. */
  loading: boolean
  loginWithTelegram: () => Promise<TelegramResult>
  loginWithCredentials: (identifier: string, password: string) => Promise<CredentialsResult>
  persistSession: PersistSession
  register: (form: Registration) => Promise<RegisterResult>
  /** Also ends the sessions of `others`: they would stay open to the device's next user. */
  logout: (others?: SavedAccount[]) => Promise<void>
  /** Goes to the login, after the back end has deleted the account and its sessions. */
  leaveDeletedAccount: () => void
  /** Null, with nothing changed, if another user has signed in meanwhile. */
  updateUser: (user: UserRecord) => User | null
  refreshUser: () => Promise<User | null>
  hasRole: (name: string) => boolean
  isAdmin: () => boolean
  isMavo: () => boolean
  /** Whether the user may open what is still in development. */
  isTester: () => boolean
  savedAccounts: SavedAccount[]
  switchAccount: (account: SavedAccount) => Promise<SwitchOutcome>
  removeSavedAccount: (id: string) => void
  /** Reads the list again, since other tabs change it too. */
  refreshSavedAccounts: () => SavedAccount[]
}

const SessionContext = createContext<Session | null>(null)
const CheckAgainContext = createContext<(() => Promise<boolean>) | null>(null)

export function useAuth(): Session {
  const session = useContext(SessionContext)
  if (!session) throw new Error('useAuth must be used within AuthProvider')
  return session
}

/**
 * For a stored session that the back end couldn't confirm: asks again, and resolves to whether it
 * is valid. Null without such a session.
 */
export const useUnconfirmedSession = () => useContext(CheckAgainContext)

/** Gives every screen the signed-in user, and the ways in and out. */
export function AuthProvider({ children }: { children: ReactNode }) {
  const held = useHeldUser()
  const [isSigningIn, setIsSigningIn] = useState(false)
  const [savedAccounts, setSavedAccounts] = useState(readSavedAccounts)
  const refreshSavedAccounts = () => {
    const accounts = readSavedAccounts()
    setSavedAccounts(accounts)
    return accounts
  }

  const persistSession: PersistSession = (token, record) => {
    const signedIn = held.persistSession(token, record)
    refreshSavedAccounts()
    return signedIn
  }
  useAppLinks(persistSession)

  const whileLoading = <T,>(work: Promise<T>) => {
    setIsSigningIn(true)
    return work.finally(() => setIsSigningIn(false))
  }

  const session: Session = {
    user: held.user,
    loading: held.isChecking || isSigningIn,
    loginWithTelegram: () => whileLoading(signInWithTelegram(persistSession)),
    loginWithCredentials: (identifier, password) =>
      whileLoading(signInWithCredentials(persistSession, identifier, password)),
    register: (form) => whileLoading(signUp(persistSession, form)),
    persistSession,
    logout: async (others = []) => {
      await signOut(others)
      held.dropUser()
      window.location.assign('/login')
    },
    leaveDeletedAccount: () => {
      void endPush()
      forgetToken(tabUserId())
      forgetSession()
      appQueryClient.clear()
      writeLoginNote({ isDeleted: true })
      // Typed text has no owner any more, so the browser needn't ask about it.
      giveUpThePage()
      window.location.assign('/login')
    },
    updateUser: held.updateUser,
    refreshUser: held.refreshUser,
    ...roleChecks(held.user),
    savedAccounts,
    switchAccount: (account) => whileLoading(switchTo(account)),
    removeSavedAccount: (id) => {
      removeAccount(id)
      refreshSavedAccounts()
    },
    refreshSavedAccounts,
  }

  return (
    <SessionContext value={session}>
      <CheckAgainContext value={held.isUnconfirmed ? held.checkAgain : null}>
        {children}
      </CheckAgainContext>
      <UpdateDemand />
    </SessionContext>
  )
}
