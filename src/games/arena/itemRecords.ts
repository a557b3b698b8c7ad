import type { WireId, WireNumber } from '@/core/wire'

export type ItemCategory =
  | 'material'
  | 'part'
  | 'vehicle'
  | 'blueprint'
  | 'skin'
  | 'weapon'
  | 'consumable'
  | 'badge'
export type ItemRarity = 'common' | 'uncommon' | 'rare' | 'epic' | 'legendary'
/** The Revavuzu, the Dizurede Zezad, or every game. */
export type GameSource = 'td' | 'moba' | 'global'

/** An item that a player owns. */
export interface GameItem {
  id: WireId
  /** Shown when there is no name. */
  item_key: string
  item_name?: string
  category: ItemCategory
  rarity: ItemRarity
  quantity: number
  game_source: GameSource
  is_tradable: boolean
  is_nft_eligible: boolean
}

/** An item that another player sells. It has a price only in its own currency. */
export interface ItemListing {
  id: WireId
  item_key: string
  item_name?: string
  game_source: string
  category: ItemCategory
  rarity: ItemRarity
  /** How many are for sale. */
  quantity: number
  seller_name: string
  price_fuegos?: WireNumber | null
  price_coins?: WireNumber | null
  currency: 'fuegos' | 'coins'
}

/** The price of one, in the currency of the offer. */
export const unitPriceOf = ({ currency, price_fuegos, price_coins }: ItemListing) =>
  currency === 'fuegos' ? price_fuegos : price_coins

const RARITY_COLOURS: Partial<Record<string, string>> = {
  common: '#94a3b8',
  uncommon: '#22c55e',
  rare: '#3b82f6',
  epic: '#a855f7',
  legendary: '#f59e0b',
}

/** An unknown rarity has a grey frame, and no colour for its label. */
export const rarityLook = (rarity: string) => ({
  border: RARITY_COLOURS[rarity] ?? '#334155',
  label: RARITY_COLOURS[rarity],
})
