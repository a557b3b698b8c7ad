import { begunWithCode } from '@/accounts/begunWithCode'
import { asText, oneOf, record } from '@/core/kept'
import type { PayoutForm } from './withdrawal/usePayoutForm'

/** A withdrawal that lacks its account or amount is unreadable: another account or sum could be paid. */
export const payoutForm = record<PayoutForm>({
  cedula: asText,
  telefono: asText,
  bank_code: asText,
  bank_name: asText,
  fires_amount: asText,
  wallet_address: asText,
  payout_method: oneOf('bs', 'usdt_tron'),
})

export const begunWithdrawal = begunWithCode('withdrawal', record({ form: payoutForm }))
