import type { WireId, WireNumber } from '@/core/wire'
import type { PayoutMethod } from '@/wallet/payoutQueries'
import type { FiatWorth, FireRequest } from '@/wallet/records'

export interface FireRequestList {
  requests?: FireRequest[]
}

/** A withdrawal of somebody's Fires, or a store's, as whoever pays it sees it. */
export interface Redemption extends FiatWorth {
  id: WireId
  username?: string
  email?: string | null
  fires_amount: WireNumber
  created_at: string
  status: 'pending' | 'completed' | 'rejected'
  /** The details of the other method may be there too, and must not be paid to. */
  payout_method?: PayoutMethod
  cedula?: string | null
  /** That of its owner's verified identity: another one may be that of whoever has their phone. */
  verified_cedula?: string | null
  phone?: string | null
  bank_name?: string | null
  bank_code?: string | null
  bank_account?: string | null
  /** What a store wrote about its payment: it may say whose account it is. */
  payout_notes?: string | null
  network?: string | null
  wallet_address?: string | null
  /** Who else has opened it to pay it, and may have done so; its reader, if nobody else has. */
  taken_by?: string | null
  processed_by_username?: string | null
  processed_at?: string | null
  notes?: string | null
  transaction_id?: string | null
  proof_url?: string | null
  /** Why it was rejected. */
  reason?: string | null
}

export interface RedemptionList {
  redemptions?: Redemption[]
}

/** Who may have paid it, as whoever opens it to do so is told. */
export type Taken = Pick<Redemption, 'taken_by'>

/** What an acceptance says of the payment that was made. */
export interface PaymentMade {
  transaction_id: string
  proof_url: string
  notes: string
}
