import { begunWithCode } from '@/accounts/begunWithCode'
import type { PayoutFields } from './usePayoutData'

/** New payout data that wait for their code. */
export const begunPayout = begunWithCode<PayoutFields>('payout-data')
