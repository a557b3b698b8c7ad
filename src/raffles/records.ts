import type { WireId, WireNumber } from '@/core/wire'

/** Numbers are on sale only while a raffle is "active". */
export type RaffleStatus = 'draft' | 'pending' | 'active' | 'finished' | 'cancelled'
/** What numbers are paid with, and what is won. */
export type RaffleMode = 'fires' | 'coins' | 'prize'
export type RaffleVisibility = 'public' | 'private' | 'company'
export type RaffleDrawMode = 'automatic' | 'scheduled' | 'manual'
/** "locked" matters only to the back end: screens count it as available. */
export type RaffleNumberState = 'available' | 'reserved' | 'sold' | 'locked'
export type RafflePaymentMethod = 'cash' | 'mobile' | 'bank' | 'fires'

/** Where the buyers of a prize raffle send their payment. */
export interface RaffleBankingInfo {
  accountHolder: string
  bankCode: string
  /** The bank's full name. */
  bankName: string
  accountNumber: string
  accountType: 'ahorro' | 'corriente'
  idNumber: string
  phone: string
}

export interface RaffleWinner {
  userId: string
  username?: string | null
  displayName?: string | null
  winningNumber?: number | null
}

export interface RafflePrizeMeta {
  prizeType: string
  prizeDescription: string
  /** Estimated, in Fires. */
  prizeValue?: number | null
  winnersCount: number
  prizeImages: string[]
  /** Nobody pays; the host only approves who enters. */
  isPromotion: boolean
  bankingInfo?: Partial<RaffleBankingInfo> | null
  /** The main winner first. */
  winners?: RaffleWinner[] | null
}

export interface RaffleCompanyConfig {
  companyName: string
  rifNumber?: string
  primaryColor?: string
  secondaryColor?: string
  /** Sent with the creation; answers carry `logoUrl`. */
  logoBase64?: string
  logoUrl?: string
}

/** Unlike most records, those of raffles are sent in camel case. */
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
  /** In a prize raffle: its estimated value divided by its numbers. */
  entryPriceFire: number
  entryPriceCoin: number
  potFires: number
  potCoins: number
  /** The numbers run from 1 to this one. */
  numbersRange: number
  numbersSold: number
  numbersReserved: number
  drawMode: RaffleDrawMode
  scheduledDrawAt?: string | null
  startsAt?: string | null
  endsAt?: string | null
  createdAt: string
  termsConditions?: string | null
  prizeMeta?: RafflePrizeMeta | null
  /** A data URL, or bare base64. */
  prizeImageBase64?: string | null
  /** Buyers of a prize raffle may pay with Fires, which needs no approval. */
  allowFiresPayment?: boolean | null
  companyConfig?: RaffleCompanyConfig | null
  winnerId?: string | null
  winnerUsername?: string | null
  winnerDisplayName?: string | null
  winnerNumber?: number | null
}

/** How the host can reach the winner. */
export interface RaffleWinnerContact {
  displayName?: string | null
  username?: string | null
  tgId?: WireId | null
  phone?: string | null
  email?: string | null
}

export interface RaffleStats {
  participants?: number
  totalParticipants?: number
  soldNumbers?: number
  reservedNumbers?: number
}

export interface RaffleDetail {
  raffle: Raffle
  stats?: RaffleStats | null
  userNumbers?: number[] | null
  winner?: RaffleWinner | null
  winnerContact?: RaffleWinnerContact | null
  /** Requests that await the host's decision; only the host reads it. */
  pendingRequests?: number
}

export interface RaffleListItem extends Raffle {
  myNumbers?: number[] | null
  /**
   * What left the user's wallet. Numbers of a prize raffle may also be paid in cash or at the bank.
   */
  firesPaid?: number
  isWinner?: boolean
  participants?: number
}

export interface RaffleListPage {
  raffles: RaffleListItem[]
  /** Of all pages together. */
  total: number
  /** From 1. */
  page: number
  totalPages: number
}

export type RaffleSort = 'created' | 'ending' | 'pot' | 'sold'

export interface RaffleListFilters {
  visibility?: RaffleVisibility[]
  status?: RaffleStatus[]
  mode?: RaffleMode[]
  sortBy?: RaffleSort
  sortOrder?: 'desc'
  page?: number
  /** Matches a name or a code. */
  search?: string
}

/** A number without a record is available. */
export interface RaffleNumber {
  idx: number
  state: RaffleNumberState
  ownerId?: string | null
  ownerUsername?: string | null
}

/** What creating a raffle costs, in Fires. */
export interface RaffleSettings {
  prizeModeCostFires: WireNumber
  companyModeCostFires: WireNumber
}

export interface RaffleCreateRequest {
  name: string
  description: string
  mode: 'fires' | 'prize'
  visibility: RaffleVisibility
  /** An emptied number field is sent as null. */
  numbersRange: number | null
  entryPrice?: number | null
  termsConditions: string
  prizeMeta: RafflePrizeMeta
  companyConfig?: Partial<RaffleCompanyConfig>
  allowFiresPayment?: boolean
  prizeImageBase64?: string
  drawMode: RaffleDrawMode
  /** As typed, without a zone: "2026-12-31T20:00". */
  scheduledDrawAt?: string
}

/** Buys one number. Outside prize raffles it holds only "fires", also when Coins are paid. */
export interface RafflePurchaseForm {
  buyerName?: string
  buyerDocument?: string
  buyerPhone?: string
  buyerEmail?: string
  paymentMethod: RafflePaymentMethod
  paymentReference?: string
  paymentProofBase64?: string
}

export interface RaffleParticipant {
  displayName?: string | null
  display_name?: string | null
  username?: string | null
  telegramUsername?: string | null
  numbers: number[]
}

export interface RafflePurchaseRequest {
  requestId: WireId
  status: 'pending' | 'approved' | 'rejected'
  numbers?: number[] | null
  telegramUsername?: string | null
  buyerProfile?: {
    displayName?: string
    fullName?: string
    phone?: string
    email?: string
  } | null
  requestData?: {
    reference?: string
    bankCode?: string
    notes?: string
    paymentProofBase64?: string
  } | null
}

export interface RaffleParticipantsReply {
  participants?: RaffleParticipant[]
  totalParticipants?: number
  /** Only for the host and administrators. */
  requests?: RafflePurchaseRequest[]
}

/** What anybody sees who opens a shared link. */
export interface PublicRaffleView {
  success: boolean
  raffle: Pick<
    Raffle,
    | 'code'
    | 'name'
    | 'description'
    | 'hostUsername'
    | 'status'
    | 'mode'
    | 'entryPriceFire'
    | 'entryPriceCoin'
    | 'potFires'
    | 'prizeImageBase64'
    | 'prizeMeta'
    | 'scheduledDrawAt'
    | 'winnerNumber'
  >
  company?: {
    name: string
    rif?: string
    primaryColor?: string
    secondaryColor?: string
    logoBase64?: string
    logoUrl?: string
    websiteUrl?: string
  } | null
  stats: { totalNumbers: number; soldNumbers: number; availableNumbers: number; progress: number }
  numbers?: RaffleNumber[] | null
  message?: string
}

interface WinnerDrawn {
  raffleCode: string
  winner?: { id: string; displayName?: string | null; username?: string | null }
  winnerId?: string
  winnerDisplayName?: string | null
  winnerUsername?: string | null
  winnerName?: string | null
  winningNumber?: number | null
}

/** What the back end sends to those in a raffle's room. */
export interface RaffleRoomEvent {
  'raffle:state_update': { raffle?: RaffleStats; numbers?: unknown }
  'raffle:number_reserved': { raffleCode: string; userId: string }
  'raffle:number_released': { raffleCode: string }
  'raffle:number_purchased': {
    raffleCode: string
    userId: string
    numberIdx: number
    number: number
  }
  'raffle:status_changed': { raffleCode: string; newStatus: RaffleStatus; status: RaffleStatus }
  'raffle:winner_drawn': WinnerDrawn
  'raffle:finished': WinnerDrawn
  'raffle:cancelled': { raffleCode?: string }
  'raffle:all_sold': { code?: string; message?: string }
  'raffle:drawing_scheduled': { code?: string }
  'raffle:draw_cancelled': { code?: string; message?: string }
}
