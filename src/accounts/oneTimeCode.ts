import { isOutcomeUnknown, showFailure, statusOf } from '@/core/net/failures'
import { http, type RequestOptions } from '@/core/net/http'
import { toast } from '@/ui/overlays/toast'

export type OtpChannel = 'telegram' | 'email'
/** What a code allows. A password change sends no purpose. */
export type OtpPurpose = 'withdrawal_request' | 'payout_data_update'

export const CHANNEL_NAMES: Record<OtpChannel, string> = { telegram: 'Telegram', email: 'Email' }

/** Sends a 6-digit code to the signed-in user. The answer may tell its lifetime in seconds. */
export const requestCode = (channel: OtpChannel, purpose?: OtpPurpose) =>
  http.post<{ expiresIn?: number }>(
    '/api/auth/otp/request',
    { channel, purpose },
    { hasOwnRateLimit: true },
  )

export const verifyCode = (code: string, purpose?: OtpPurpose, options?: RequestOptions) =>
  http.post<{ valid?: boolean; message?: string }>(
    '/api/auth/otp/verify',
    { code, purpose },
    options,
  )

const GATEWAY_TIMEOUT = 504

/** Whether a code may still arrive although there was no answer. */
export const mayCome = (error: unknown): boolean =>
  isOutcomeUnknown(error) && [undefined, GATEWAY_TIMEOUT].includes(statusOf(error))

/**
 * Says that no code was sent, or that this isn't known. Returns true in the second case: then
 * the code needs its field, because only a few can be sent within an hour.
 */
export function tellUnsent(error: unknown, failure: string): boolean {
  if (!mayCome(error)) {
    showFailure(error, failure)
    return false
  }
  toast('No llegó respuesta. Si te llega un código, escríbelo; si no, vuelve y pide otro.', {
    duration: 10_000,
  })
  return true
}
