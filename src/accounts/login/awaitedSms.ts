import { like } from '@/core/kept'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { LoginChallenge } from './loginChallenge'

interface AwaitedSms {
  /** The number as it was typed. */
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

/** As long as the code may be of use. */
const LASTS_MS = 10 * 60_000

/**
 * Who reads a code among their messages comes back to a page that the phone has dropped, and a second code
 * would lead them there again. A visitor's, it ends with their sign-in.
 */
export const awaitedSms = () => lastingDraft('login-sms', awaited, LASTS_MS, 'session')
