import { asNumber, oneOf, record } from '@/core/kept'
import { getBackendErrorMessage } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import { useWrite } from '@/core/writes/useWrite'
import { CHANNEL_NAMES, mayCome, type OtpChannel, requestCode, tellUnsent } from '../oneTimeCode'

const DEFAULT_LIFETIME_S = 600
const FAILURE = 'Error al enviar código'

export interface SentCode {
  channel: OtpChannel
  /** When it expires, by this device's clock. */
  endsAt: number
}

export const sentCode = record<SentCode>({ channel: oneOf('telegram', 'email'), endsAt: asNumber })
const draft = () => privateDraft('password-code', sentCode, 'session')

/** Notes that a code was sent, for a reload while its owner fetches it. The code itself isn't kept. */
export const keepSentCode = (sent: SentCode | null) => draft().write(sent)

/** The code that was sent and is still valid, also from before a reload. */
export function readSentCode(): SentCode | null {
  const sent = draft().read()
  return sent && Date.now() < sent.endsAt ? sent : null
}

/** Sends a code with which the signed-in user can change the password. */
export function useCodeRequest(onSent: (sent: SentCode) => void) {
  const awaitCode = (channel: OtpChannel, seconds?: number) =>
    onSent({ channel, endsAt: Date.now() + (toNumber(seconds) || DEFAULT_LIFETIME_S) * 1000 })
  const { run, isRunning, error } = useWrite({
    send: (channel: OtpChannel) => requestCode(channel),
    refreshes: { nothingBecause: 'no read shows a code' },
    success: (_, channel) => `Código enviado por ${CHANNEL_NAMES[channel]}`,
    failure: null,
    onSuccess: (answer, channel) => awaitCode(channel, answer?.expiresIn),
    onFailure: (failure, channel) => {
      if (tellUnsent(failure, FAILURE)) awaitCode(channel)
    },
  })
  const text = error && !mayCome(error) ? getBackendErrorMessage(error, FAILURE) : null
  return { run, isRunning, error: text }
}
