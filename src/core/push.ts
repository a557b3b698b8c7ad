/**
 * Offers a push hook with fixed answers: permission reads as denied, and a request resolves to
 * `not_supported` without asking the browser. `ok` tells whether a result has `channel` or
 * `reason`.
 */
export type PushRegistrationResult =
  | { ok: true; channel: 'native_fcm' | 'fcm' | 'webpush' }
  | {
      ok: false
      reason:
        | 'not_granted'
        | 'not_supported'
        | 'no_token'
        | 'backend_push_disabled'
        | 'not_authenticated'
        | 'backend_error'
        | 'missing_webpush_vapid'
        | 'error'
    }

export function usePushNotifications() {
  return {
    permissionStatus: 'denied' as 'default' | 'granted' | 'denied',
    requestPermissionAndRegister: async (): Promise<PushRegistrationResult> => ({
      ok: false,
      reason: 'not_supported',
    }),
  }
}
