import type { WireId } from '@/core/wire'
import type { GarageSaleProduct } from '@/market/garageRecords'
import type { ChangelogEntry } from '@/public_site/records'
import type { NewOgtOffer } from '@/store/orders/orderRecords'

/** The fields of a changelog entry that an administrator writes. */
export type ChangelogPayload = Required<
  Pick<ChangelogEntry, 'title' | 'category' | 'version' | 'is_published'>
> & { content_html: string }

/** A neighbour's post, as the moderation queue lists it. */
export type QueuedPost = GarageSaleProduct & { store_name?: string }

export interface ForbiddenWord {
  id: WireId
  word: string
  category?: string | null
}

/** An offer by the platform itself, for a product of any store. */
export type NewMavoOffer = Omit<NewOgtOffer, 'discount_percent' | 'price_override_usdt'> & {
  priority: number
  is_active: boolean
  /** The path that the offer should open. The lobby opens the product's store instead. */
  target_path: string | null
}
