import { useEffect, useState } from 'react'
import { isNativeShell } from '@/core/environment'
import { rowsOf, readKept } from '@/core/kept'
import { tabUserId } from '@/core/session/storedSession'
import { readStored, writeStored } from '@/core/storage'
import { isFirebaseAvailable, isWebPushAvailable, readyWorker } from './push/available'
import { type PushRegistrationResult, refused } from './push/result'

export type { PushRegistrationResult }

const OPT_OUT_KEY = 'tq_push_opt_out_v1'

/**
 * The users who turned notifications off here: one of a couple may, while the other waits for
 * passengers.
 */
const OPTED_OUT_KEY = 'tq_push_opted_out'
const readOptedOut = () =>
  readKept(
    OPTED_OUT_KEY,
    rowsOf((id) => id as string | null),
  )

/** An older release kept one choice for everybody on this device. */
export const isPushWanted = () =>
  !(readOptedOut()?.includes(tabUserId()) ?? readStored(OPT_OUT_KEY) === '1')

export function setPushWanted(isWanted: boolean): void {
  const others = (readOptedOut() ?? []).filter((id) => id !== tabUserId())
  writeStored(OPTED_OUT_KEY, isWanted ? others : [...others, tabUserId()])
  writeStored(OPT_OUT_KEY, isWanted ? '0' : '1')
}

const channelAvailability = {
  nativeShell: isNativeShell,
  nativePushAvailable: isNativeShell,
  webPushAvailable: isWebPushAvailable,
  firebaseWebAvailable: isFirebaseAvailable,
}

const loadNative = () => import('./push/native')
const loadBrowser = () => import('./push/browser')

/** What this device can do about push notifications, what its user allows, and how to turn them on. */
export function usePushNotifications() {
  const [permissionStatus, setPermissionStatus] = useState<NotificationPermission>(
    isWebPushAvailable ? Notification.permission : 'default',
  )
  const [tokenRegistered, setTokenRegistered] = useState(false)
  const [supported, setSupported] = useState(isNativeShell || isWebPushAvailable)

  useEffect(() => {
    if (isWebPushAvailable) readyWorker().catch(() => undefined)
    if (!isNativeShell) return
    let isOver = false
    let stop: (() => void) | undefined
    const follow = async () => {
      const native = await loadNative()
      stop = await native.listenToNativePush(setTokenRegistered)
      if (isOver) stop()
      // The permission is told last: registering needs the listener above.
      setPermissionStatus(await native.readNativePermission())
    }
    follow().catch(() => setSupported(false))
    return () => {
      isOver = true
      stop?.()
    }
  }, [])

  /** Never rejects: a failed registration gives its reason. */
  const requestPermissionAndRegister = async (): Promise<PushRegistrationResult> => {
    if (isNativeShell) {
      const native = await loadNative().catch(() => null)
      return native ? native.registerNative(setPermissionStatus) : refused('error')
    }
    if (!supported) return refused('not_supported')
    const permission = await Notification.requestPermission().catch(() => 'default' as const)
    setPermissionStatus(permission)
    if (permission !== 'granted') return refused('not_granted')
    const browser = await loadBrowser().catch(() => null)
    const result = browser ? await browser.registerBrowser() : refused('error')
    if (result.ok) setTokenRegistered(true)
    return result
  }

  return {
    permissionStatus,
    tokenRegistered,
    supported,
    channelAvailability,
    requestPermissionAndRegister,
  }
}
