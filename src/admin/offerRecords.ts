import type { WireId } from '@/core/wire'
import type { GarageSaleProduct } from '@/market/garageRecords'
import type { ChangelogEntry } from '@/public_site/records'
import type { NewOgtOffer } from '@/store/orders/orderRecords'

/** All that an administrator writes of an entry of the changelog. */
export type ChangelogPayload = Required<
  Pick<ChangelogEntry, 'title' | 'category' | 'version' | 'is_published'>
> & { content_html: string }

/** A neighbour's post as the moderation queue lists it. */
export type QueuedPost = GarageSaleProduct & { store_name?: string }

export interface ForbiddenWord {
  id: WireId
  word: string
  category?: string | null
}

/** An offer that the platform itself makes, of any store's product. */
export type NewMavoOffer = Omit<NewOgtOffer, 'discount_percent' | 'price_override_usdt'> & {
  priority: number
  is_active: boolean
  /** Where it should lead; the lobby opens the product's store. */
  target_path: string | null
}
