import type { WireId } from '@/core/wire'
import type { GarageSaleProduct } from '@/market/garageRecords'
import type { ChangelogEntry } from '@/public_site/records'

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
