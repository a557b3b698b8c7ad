import { begunWithCode } from '@/accounts/begunWithCode'
import { asText, oneOf, record } from '@/core/kept'
import type { PayoutForm } from './withdrawal/usePayoutForm'

/** Without its account or amount it is dropped: it must not pay somebody else, or another sum. */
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
