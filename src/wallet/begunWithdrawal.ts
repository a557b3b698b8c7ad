import { begunWithCode } from '@/accounts/begunWithCode'
import type { PayoutForm } from './withdrawal/usePayoutForm'

export const begunWithdrawal = begunWithCode<{ form: PayoutForm }>('withdrawal')
