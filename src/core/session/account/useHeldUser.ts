import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { canPollNow } from '@/core/net/polling'
import { forgetExpiry, pendingRenewal, resumeExpiry, setOnSessionExpired } from '../expiry'
import { followStoredSession, watchOtherTabs } from '../otherTabs'
import { endUsedInvite } from '../referral'
import { adoptStoredSession, idOf, storeOwnUser, storeSession, tabUserId } from '../storedSession'
import type { ProfileAnswer, User, UserRecord } from '../user'
import { normalizeRoles } from './roles'
import { saveAccount } from './savedAccounts'
import { checkStoredSession } from './startCheck'
import { normalizeUser, profileRecord } from './userFromWire'

const CHECK_AGAIN_MS = 10_000

/** The user that this tab shows, kept in step with the storage and the back end. */
export function useHeldUser() {
  const queryClient = useQueryClient()
  const [user, setUser] = useState<User | null>(null)
  const [isChecking, setIsChecking] = useState(true)
  /** Whether the stored session could be neither confirmed nor refused, as the back end didn't answer. */
  const [isUnconfirmed, setIsUnconfirmed] = useState(false)
  /**
   * The id of the user whose data the query cache may hold, also after their session has expired.
   */
  const cachedFor = useRef(tabUserId())

  const finishCheck = (checked: User | null) => {
    // A sign-in that finished meanwhile is newer than the stored session.
    setUser((current) => current ?? checked)
    setIsUnconfirmed(!checked && Boolean(tabUserId()))
    setIsChecking(false)
  }
  const checkAgain = async () => {
    setIsChecking(true)
    const checked = await checkStoredSession()
    finishCheck(checked)
    return checked !== null
  }

  const persistSession = (token: string, record: UserRecord) => {
    const signedIn = normalizeUser(record)
    const isAnotherPerson = cachedFor.current !== null && cachedFor.current !== idOf(signedIn)
    saveAccount(signedIn, token)
    endUsedInvite(signedIn)
    storeSession(token, signedIn)
    // Another user has signed in than the expired one: the page reloads, without their payment.
    if (pendingRenewal() && !followStoredSession()) return signedIn
    adoptStoredSession()
    forgetExpiry()
    cachedFor.current = idOf(signedIn)
    setUser(signedIn)
    // Another user's data must not show. What a visitor has read may stay until it is read again,
    // and with it the screen on which they signed in.
    if (isAnotherPerson) void queryClient.resetQueries()
    else if (!user) void queryClient.invalidateQueries()
    return signedIn
  }

  const updateUser = (record: UserRecord) => {
    const updated = normalizeUser(record)
    if (!storeOwnUser(updated)) return null
    setUser(updated)
    return updated
  }

  const refreshUser = async () => {
    if (!user) return null
    try {
      const profile = await http.get<ProfileAnswer>(apiPath`/api/profile/${user.id}`)
      const roles = Array.isArray(profile.roles) ? normalizeRoles(profile.roles) : user.roles
      return updateUser(profileRecord(profile, user, roles, profile.wallet_address))
    } catch (error) {
      logFailure('Error refreshing user:', error)
      return null
    }
  }

  const dropUser = () => {
    setUser(null)
    setIsUnconfirmed(false)
  }

  const onSessionExpired = useEffectEvent(dropUser)
  const check = useEffectEvent(() => void checkStoredSession().then(finishCheck))
  useEffect(() => {
    setOnSessionExpired(() => onSessionExpired())
    const stopWatching = watchOtherTabs()
    resumeExpiry()
    check()
    return () => {
      setOnSessionExpired(undefined)
      stopWatching()
    }
  }, [])

  // Meanwhile a public page shows its user as a visitor, without their cart and payment.
  const isAwaited = isUnconfirmed && !user
  useEffect(() => {
    if (!isAwaited) return
    const timer = setInterval(() => canPollNow() && check(), CHECK_AGAIN_MS)
    return () => clearInterval(timer)
  }, [isAwaited])

  return {
    user,
    isChecking,
    isUnconfirmed: isAwaited,
    checkAgain,
    persistSession,
    updateUser,
    refreshUser,
    dropUser,
  }
}
