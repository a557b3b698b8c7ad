/** What Fires were worth when they were moved or asked for. */
export interface FiatWorth {
  fiat_amount_ves?: number | string | null
  usdt_equivalent?: number | string | null
}

/** One movement of Fires or Coins. */
export interface WalletTransaction extends FiatWorth {
  id: string
  type: string
  /** With or without a sign: the type tells the direction. */
  amount: number | string
  description?: string | null
  created_at: string
  balance_after?: number | string | null
}

export interface TransactionPage {
  transactions?: WalletTransaction[]
  /** How many movements of the currency there are in all. */
  total?: number | string
}

export type WalletTab = 'fires' | 'coins'

/** The owner of a wallet, as far as a sender may know. */
export interface WalletLookup {
  is_store_wallet?: boolean
  store_name?: string | null
  /** For a person's wallet, with the unique user name: "María Pérez (@maria)". */
  owner_name?: string | null
}

export interface TransferRequest {
  to_wallet_id: string
  amount: string
  /** The same for every try of one transfer, so that it is carried out only once. */
  client_operation_id: string
}

export type UsdtNetwork = 'usdt_tron' | 'usdt_bsc'

/** A request for Fires that were paid for outside the application. */
export type FirePurchase = (
  | { payment_method: 'bs'; amount: string; bank_reference: string }
  | { payment_method: UsdtNetwork; usdt_amount: string; tx_hash: string; network: string }
) & {
  /** The id of a request with the same proof but another amount, which this one replaces. */
  corrects?: string
}

/** A request to buy Fires, as the back end keeps it. */
export interface FireRequest extends FiatWorth {
  id: string
  username?: string
  email?: string | null
  /** The Fires asked for. */
  amount: number | string
  /** The bank's reference of a payment in bolívares. */
  reference?: string | null
  tx_hash?: string | null
  status: 'pending' | 'approved' | 'rejected'
  review_notes?: string | null
  reviewer_username?: string | null
  reviewed_at?: string | null
  created_at: string
}

/** How far the check of a USDT payment on its chain has come. */
export interface TxVerification {
  /** "auto_approved", "verified" and "verification_failed" are final. */
  verification_status?: string
  amount?: number | string
  verification_data?: { error?: string | null } | null
}
