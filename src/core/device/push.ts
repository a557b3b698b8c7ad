import { useEffect, useState } from 'react'
import { isNativeShell } from '@/core/environment'
import {
  isFirebaseAvailable,
  isWebPushAvailable,
  readyWorker,
  registerBrowser,
} from './push/browser'
import { type PushRegistrationResult, refused } from './push/registration'

export type { PushRegistrationResult }

const channelAvailability = {
  nativeShell: isNativeShell,
  nativePushAvailable: isNativeShell,
  webPushAvailable: isWebPushAvailable,
  firebaseWebAvailable: isFirebaseAvailable,
}

const loadNative = () => import('./push/native')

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
      setPermissionStatus(await native.readNativePermission())
      stop = await native.listenToNativePush(setTokenRegistered)
      if (isOver) stop()
    }
    follow().catch(() => setSupported(false))
    return () => {
      isOver = true
      stop?.()
    }
  }, [])

  /** Never rejects: the reason tells what went wrong. */
  const requestPermissionAndRegister = async (): Promise<PushRegistrationResult> => {
    if (isNativeShell) {
      const native = await loadNative().catch(() => null)
      return native ? native.registerNative(setPermissionStatus) : refused('error')
    }
    if (!supported) return refused('not_supported')
    const permission = await Notification.requestPermission().catch(() => 'default' as const)
    setPermissionStatus(permission)
    if (permission !== 'granted') return refused('not_granted')
    const result = await registerBrowser()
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
