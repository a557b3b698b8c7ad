import { sameId } from '@/core/wire'
import type { OrderItem } from '@/store/orders/orderRecords'
import { goodsKey } from '@/store/products/goodsKey'
import { wordsOf } from '../documents/documentPages.ts'
import type { World } from '../server/world.ts'
import { correctedIn } from './corrections.ts'
import type { StoredOrder } from './storedOrder.ts'

// What buyers enter for a line: a cake's words, a shirt's photo. The till that corrects an order doesn't ask
// for them again.

export const goodsOf = ({ product_id: id, modifiers }: OrderItem): string =>
  goodsKey({ id, modifiers })

/** What was answered for a line itself. */
export const ownFormsOf = ({ documents }: World, { id }: OrderItem) =>
  documents.filter(({ order_item_id }) => sameId(order_item_id, id))

/**
 * The lines of an order that go on in a line of the one that corrects it: those of the same goods or, if these
 * have another flavour now, what is left of the product.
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
  // Whatever the till has asked for anew needs them least.
  const meant = after.filter(isMeant)
  const unasked = meant.filter((one) => ownFormsOf(world, one).length === 0)
  const bearers = unasked.length > 0 ? unasked : meant
  const at = bearers.indexOf(item)
  if (at < 0) return []
  // Each has one of its own. Where fewer are left, the last one takes the others too.
  return before.filter(isMeant).slice(at, item === bearers.at(-1) ? undefined : at + 1)
}

/** The document itself is made once it is paid: too late for a cake that is paid at the door. */
function formsOf(world: World, order: StoredOrder, item: OrderItem): World['documents'] {
  const own = ownFormsOf(world, item)
  const before = correctedIn(world, order)
  if (own.length > 0 || !before) return own
  return linesBefore(world, before, order, item).flatMap((one) => formsOf(world, before, one))
}

/** Who mends a name at the till has no photo at hand: the one that its buyer sent along stays. */
function photosFor(world: World, order: StoredOrder, item: OrderItem): string[] {
  const photos = formsOf(world, order, item).flatMap(({ photo_url }) => photo_url ?? [])
  const before = correctedIn(world, order)
  if (photos.length > 0 || !before) return photos
  return linesBefore(world, before, order, item).flatMap((one) => photosFor(world, before, one))
}

/** What a line's buyer has written for who makes it, and where the photos lie that they sent along. */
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
