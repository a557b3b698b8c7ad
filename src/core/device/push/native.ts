import { PushNotifications } from '@capacitor/push-notifications'
import { postToken, showForegroundNotice } from './registration'
import { type PushRegistrationResult, refused } from './result'

/** The shell may ask again after a first refusal: until then the permission is undecided. */
async function permissionOf(
  asked: ReturnType<typeof PushNotifications.checkPermissions>,
): Promise<NotificationPermission> {
  const { receive } = await asked
  return receive === 'granted' || receive === 'denied' ? receive : 'default'
}

export const readNativePermission = () => permissionOf(PushNotifications.checkPermissions())

/** Follows the shell's push service; returns the function that stops it. */
export async function listenToNativePush(
  onRegistered: (isRegistered: boolean) => void,
): Promise<() => void> {
  const listeners = await Promise.all([
    PushNotifications.addListener('registration', async ({ value }) => {
      if (value) onRegistered((await postToken(value, 'android')) === undefined)
    }),
    PushNotifications.addListener('registrationError', () => onRegistered(false)),
    PushNotifications.addListener('pushNotificationReceived', ({ title, body }) =>
      showForegroundNotice(title, body),
    ),
  ])
  return () => {
    for (const listener of listeners) void listener.remove()
  }
}

/** Asks for permission where needed. The token follows through the listener. */
export async function registerNative(
  onPermission: (permission: NotificationPermission) => void,
): Promise<PushRegistrationResult> {
  try {
    let permission = await readNativePermission()
    if (permission === 'default') {
      permission = await permissionOf(PushNotifications.requestPermissions())
    }
    onPermission(permission)
    if (permission !== 'granted') return refused('not_granted')
    await PushNotifications.register()
    return { ok: true, channel: 'native_fcm' }
  } catch {
    return refused('error')
  }
}

export const endNative = () => PushNotifications.unregister()
