import type { WireId, WireNumber } from '@/core/wire'

export type RaffleStatus = 'draft' | 'pending' | 'active' | 'finished' | 'cancelled'
/** What numbers are paid with, and what is won. */
export type RaffleMode = 'fires' | 'coins' | 'prize'
export type RaffleVisibility = 'public' | 'private' | 'company'
export type RaffleDrawMode = 'automatic' | 'scheduled' | 'manual'

export interface RafflePrizeMeta {
  prizeType: string
  prizeDescription: string
  /** Estimated, in Fires. */
  prizeValue?: number | null
  winnersCount: number
  prizeImages: string[]
  /** Nobody pays; the host only approves who enters. */
  isPromotion: boolean
}

/** Unlike most records, those of raffles travel in camel case. */
export interface Raffle {
  id: WireId
  code: string
  name: string
  description?: string | null
  status: RaffleStatus
  mode: RaffleMode
  visibility: RaffleVisibility
  hostId: string
  hostUsername: string
  entryPriceFire: number
  entryPriceCoin: number
  potFires: number
  potCoins: number
  /** The numbers run from 1 to this one. */
  numbersRange: number
  numbersSold: number
  numbersReserved: number
  drawMode: RaffleDrawMode
  createdAt: string
  endsAt?: string | null
  prizeMeta?: RafflePrizeMeta | null
}

/** What creating a raffle costs, in Fires. */
export interface RaffleSettings {
  prizeModeCostFires: WireNumber
  companyModeCostFires: WireNumber
}
