/** One movement of Fires or Coins. */
export interface WalletTransaction {
  id: string
  type: string
  /** With or without a sign: the type tells the direction. */
  amount: number | string
  description?: string | null
  created_at: string
  balance_after?: number | string | null
  fiat_amount_ves?: number | string | null
  usdt_equivalent?: number | string | null
}

export interface WalletBalance {
  coins_balance?: number | string
  fires_balance?: number | string
}

export type WalletTab = 'fires' | 'coins'
