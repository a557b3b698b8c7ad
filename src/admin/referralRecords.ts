import type { WireNumber } from '@/core/wire'

/** The switches of the referral programme. */
export interface ReferralConfig {
  enabled: boolean
  enable_withdrawals: boolean
  enable_transfers: boolean
  enable_bingo_rooms: boolean
  enable_raffle_fire_rooms: boolean
  enable_stores: boolean
  enable_transport: boolean
}

/** What the platform earns commissions with, and the switch that lets referrers share in them. */
export const COMMISSION_SOURCES = [
  { key: 'withdrawal', label: 'Retiros', setting: 'enable_withdrawals' },
  { key: 'transfer', label: 'Transferencias', setting: 'enable_transfers' },
  { key: 'bingo_room', label: 'Salas de bingo', setting: 'enable_bingo_rooms' },
  { key: 'raffle_fire_room', label: 'Rifas (fuegos)', setting: 'enable_raffle_fire_rooms' },
  { key: 'store', label: 'Tiendas', setting: 'enable_stores' },
  { key: 'transport', label: 'Transporte', setting: 'enable_transport' },
] as const satisfies { key: string; label: string; setting: keyof ReferralConfig }[]

export type CommissionSource = (typeof COMMISSION_SOURCES)[number]['key']

/** Between whom a commission is split, and how much of it each gets unless somebody says otherwise. */
export const ROLE_BUCKETS = [
  { key: 'mavo', label: 'Mavo', share: 'mavo_pct', usual: 20 },
  { key: 'tarvoqor', label: 'TarvoQOR', share: 'tarvoqor_pct', usual: 20 },
  { key: 'ruvo', label: 'Ruvo', share: 'ruvo_pct', usual: 30 },
  { key: 'directo', label: 'Directo', share: 'directo_pct', usual: 15 },
  { key: 'referidos', label: 'Referidos', share: 'referidos_pct', usual: 15 },
] as const

export type RoleBucket = (typeof ROLE_BUCKETS)[number]['key']

/** In percent. They may add up to more or less than 100. */
export type CommissionSplit<Share = WireNumber> = Record<
  (typeof ROLE_BUCKETS)[number]['share'],
  Share
>
