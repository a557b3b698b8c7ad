import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import { goodsKey } from '@/store/products/goodsKey'
import { wordsOf } from '../documents/documentPages.ts'
import type { World } from '../server/world.ts'
import { correctedOrder } from './corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

// What buyers enter for a line: the words on a cake, the photo for a shirt. The till doesn't ask
// for it again when it corrects an order.

export const goodsOf = ({ product_id: id, modifiers }: OrderItem): string =>
  goodsKey({ id, modifiers })

/** The forms that were filled in for this very line. */
export const ownFormsOf = ({ documents }: World, { id }: OrderItem) =>
  documents.filter(({ order_item_id }) => sameId(order_item_id, id))

/**
 * The lines of a corrected order whose forms go on in a line of its correction: those of the same
 * goods or, where their options have changed, the remaining ones of the same product.
 */
export function linesBefore(
  world: World,
  { items: before }: StoredOrder,
  { items: after }: StoredOrder,
  item: OrderItem,
): OrderItem[] {
  const isIn = (items: OrderItem[], line: OrderItem) =>
    items.some((one) => goodsOf(one) === goodsOf(line))
  const isMeant = (one: OrderItem) =>
    isIn(before, item)
      ? goodsOf(one) === goodsOf(item)
      : sameId(one.product_id, item.product_id) && !(isIn(before, one) && isIn(after, one))
  // Lines with new forms of their own need the old ones least.
  const meant = after.filter(isMeant)
  const unasked = meant.filter((one) => ownFormsOf(world, one).length === 0)
  const bearers = unasked.length > 0 ? unasked : meant
  const at = bearers.indexOf(item)
  if (at < 0) return []
  // Each line takes over one earlier line. The last one also takes any that are left.
  return before.filter(isMeant).slice(at, item === bearers.at(-1) ? undefined : at + 1)
}

/**
 * The forms for a line, or those of the line that it corrects. The document made of them is no help
 * here: it exists only once the order is paid, and a cake may be paid at the door.
 */
function formsOf(world: World, order: StoredOrder, item: OrderItem): World['documents'] {
  const own = ownFormsOf(world, item)
  const before = correctedOrder(world, order)
  if (own.length > 0 || !before) return own
  return linesBefore(world, before, order, item).flatMap((one) => formsOf(world, before, one))
}

/** The photos for a line. A form corrected at the till keeps the photos of the one before. */
function photosFor(world: World, order: StoredOrder, item: OrderItem): string[] {
  const photos = formsOf(world, order, item).flatMap(({ photo_url }) => photo_url ?? [])
  const before = correctedOrder(world, order)
  if (photos.length > 0 || !before) return photos
  return linesBefore(world, before, order, item).flatMap((one) => photosFor(world, before, one))
}

/** What a line's buyer has written for the person who makes it, and the addresses of the photos. */
export function enteredFor(
  world: World,
  order: StoredOrder,
  item: OrderItem,
): Pick<OrderItem, 'answers' | 'photos'> {
  const forms = formsOf(world, order, item)
  return {
    answers: forms.flatMap(({ template, answers }) => wordsOf(template, answers)),
    photos: photosFor(world, order, item),
  }
}
