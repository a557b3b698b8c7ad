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
  /** Closes `others` too: they would stay open to whoever holds the device. */
  logout: (others?: SavedAccount[]) => Promise<void>
  /** Goes to the login once the back end has deleted the account, and its sessions with it. */
  leaveDeletedAccount: () => void
  /** Null, and nothing changes, when the record is not of the person who is signed in by now. */
  updateUser: (user: UserRecord) => User | null
  refreshUser: () => Promise<User | null>
  hasRole: (name: string) => boolean
  isAdmin: () => boolean
  isMavo: () => boolean
  /** Who may open what is still in development. */
  isTester: () => boolean
  savedAccounts: SavedAccount[]
  switchAccount: (account: SavedAccount) => Promise<SwitchOutcome>
  removeSavedAccount: (id: string) => void
  /** Other tabs add and remove some, too. */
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
 * For a stored session that the back end could not confirm: asks again, and tells whether it holds.
 * Null when there is no such session.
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
      // Nothing that was typed has an owner any more.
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
