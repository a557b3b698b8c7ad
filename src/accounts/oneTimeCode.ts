import { http, type RequestOptions } from '@/core/net/http'

export type OtpChannel = 'telegram' | 'email'
/** What a code unlocks. A password change sends none. */
export type OtpPurpose = 'withdrawal_request' | 'payout_data_update'

export const CHANNEL_NAMES: Record<OtpChannel, string> = { telegram: 'Telegram', email: 'Email' }

/** Has a 6-digit code sent to the signed-in user; it may tell how many seconds it lives. */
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
