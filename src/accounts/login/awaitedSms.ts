import { like } from '@/core/kept'
import { timedDraft } from '@/core/session/timedDraft'
import type { LoginChallenge } from './loginChallenge'

interface AwaitedSms {
  /** The phone number as it was typed. */
  identifier: string
  challenge: LoginChallenge
}

const awaited = like<AwaitedSms>({
  identifier: '',
  challenge: {
    identifier: '',
    is_new: false,
    is_phone: true,
    methods: { password: false, google: false, otp: true },
  },
})

/** As long as the code may be valid. */
const LASTS_MS = 10 * 60_000

/**
 * An SMS code that a visitor is waiting for. It is kept for a reload, because a cheap phone
 * drops the page while they read their messages. It ends with the sign-in.
 */
export const awaitedSms = () => timedDraft('login-sms', awaited, LASTS_MS, 'session')
