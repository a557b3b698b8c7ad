import type { WireId, WireNumber } from '@/core/wire'
import type { PayoutMethod } from '@/wallet/payoutQueries'
import type { FiatWorth, FireRequest } from '@/wallet/records'

export interface FireRequestList {
  requests?: FireRequest[]
}

/** A withdrawal of Fires by a user or a store, as the staff who pay it see it. */
export interface Redemption extends FiatWorth {
  id: WireId
  username?: string
  email?: string | null
  fires_amount: WireNumber
  created_at: string
  status: 'pending' | 'completed' | 'rejected'
  /** Only this method's data may be used for the payment, though that of the other may be there too. */
  payout_method?: PayoutMethod
  cedula?: string | null
  /** The document of the user's verified identity. A different `cedula` may be that of a thief. */
  verified_cedula?: string | null
  phone?: string | null
  bank_name?: string | null
  bank_code?: string | null
  bank_account?: string | null
  /** A store's notes on its payment, which may name the account's owner. */
  payout_notes?: string | null
  network?: string | null
  wallet_address?: string | null
  /** The administrator who last opened it to pay it, and may have done so. */
  taken_by?: string | null
  processed_by_username?: string | null
  processed_at?: string | null
  notes?: string | null
  transaction_id?: string | null
  proof_url?: string | null
  /** The reason for a rejection. */
  reason?: string | null
}

export interface RedemptionList {
  redemptions?: Redemption[]
}

/** The answer to opening a withdrawal: who else may have paid it. */
export type Taken = Pick<Redemption, 'taken_by'>

/** The payment's data, sent with an acceptance. */
export interface PaymentMade {
  transaction_id: string
  proof_url: string
  notes: string
}
