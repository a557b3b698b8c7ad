/** How a device's registration for notifications has ended. */
export type PushRegistrationResult =
  | { ok: true; channel: 'native_fcm' | 'fcm' | 'webpush' }
  | {
      /**
       * Tells the two shapes apart: once `ok` is checked, TypeScript knows whether `reason` or
       * `channel` is there.
       */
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
/**
 * Taken from the union, so a reason added there is accepted by refused() without a second list.
 */
export type Reason = Extract<PushRegistrationResult, { ok: false }>['reason']

export const refused = (reason: Reason): PushRegistrationResult => ({ ok: false, reason })
