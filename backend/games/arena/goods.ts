/*
 * Keeps two lists in the world, what users hold and what is for sale, and joins their rows with
 * the fixed facts in `ITEM_KINDS` when they are read. Units move between the lists: `offer` takes
 * them from the seller through `handOver` and `takeItems`, and `buy` passes them to the buyer
 * through `give`. An offered unit therefore belongs to the listing and is no longer counted as
 * held. Checks come before changes throughout, because `refuse` throws and nothing here undoes a
 * change already made.
 */
import { randomUUID } from 'node:crypto'
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import type { GameItem, ItemListing } from '@/games/arena/itemRecords'
import { PlanetForgeRecipes } from '@/games/arena/planetRules'
import type { Backend } from '../../server/backend.ts'
import { cents, type Coin, move } from '../../server/money.ts'
import { PEOPLE } from '../../server/people.ts'
import { refuse } from '../../server/refusal.ts'
import { userIn } from '../../server/users.ts'
import type { StoredUser, World } from '../../server/world.ts'
import { deliver } from '../../shell/inbox.ts'
import { isWholeBetween } from '../checks.ts'

// The items of all games, and the one market for them. The planet's market and the general one sell
// the same offers.

type Kind = Pick<GameItem, 'category' | 'rarity' | 'game_source'> & { item_name: string }

const td = (item_name: string, category: Kind['category'], rarity: Kind['rarity']): Kind => ({
  item_name,
  category,
  rarity,
  game_source: 'td',
})

/**
 * By a recipe's category: the category and rarity of the item it makes. A recipe category without
 * a row here would throw while this module loads, as `ITEM_KINDS` spreads the row into a call.
 */
const FORGED: Record<string, [Kind['category'], Kind['rarity']]> = {
  refinery: ['material', 'uncommon'],
  parts: ['part', 'uncommon'],
  fleet: ['vehicle', 'rare'],
  buildings: ['part', 'rare'],
}

/** The item that explores a planet's sectors. */
export const VEHICLE = 'scout_vehicle_v1'

/**
 * Each recipe adds the item it makes and, if it has one, its blueprint. Held and listed rows store
 * only the key, so removing a kind breaks the rows that still use it.
 */
export const ITEM_KINDS: Record<string, Kind> = {
  scrap: td('Chatarra', 'material', 'common'),
  vazeduri_red: td('Vazeduri Rojo', 'material', 'common'),
  cryon_blue: td('Cryon Azul', 'material', 'common'),
  aurum_yellow: td('Aurum Amarillo', 'material', 'common'),
  quantum_chip_v1: td('Chip Cuántico', 'part', 'epic'),
  ...Object.fromEntries(
    PlanetForgeRecipes.flatMap(({ name, category, result, blueprint }) => [
      [result, td(name, ...FORGED[category]!)],
      ...(blueprint ? [[blueprint, td(`Plano: ${name}`, 'blueprint', 'epic')] as const] : []),
    ]),
  ),
  nova_blade_gold: {
    item_name: 'Nova Blade Dorada',
    category: 'skin',
    rarity: 'legendary',
    game_source: 'moba',
  },
  pulse_pistol: {
    item_name: 'Pistola de Pulso',
    category: 'weapon',
    rarity: 'rare',
    game_source: 'moba',
  },
  founder_badge: {
    item_name: 'Insignia de Fundador',
    category: 'badge',
    rarity: 'epic',
    game_source: 'global',
  },
}
/** Badges are earned, and can't be sold or sent. */
const isTradable = (item_key: string) => ITEM_KINDS[item_key]?.category !== 'badge'

/**
 * There is one row for each user and item. `countHeld` reads only the first match, so a second row
 * for the same pair would go uncounted; add units through `give`, which reuses the row.
 */
interface HeldItem {
  id: string
  user_id: string
  item_key: string
  quantity: number
}

interface StoredListing {
  id: string
  seller_id: string
  item_key: string
  /**
   * Units still for sale. They have already left the seller's held items.
   */
  quantity: number
  /** The price of one unit. */
  price: number
  currency: ItemListing['currency']
}

export interface GoodsState {
  heldItems: HeldItem[]
  /** Newest first. */
  itemListings: StoredListing[]
}

declare module '../../server/world.ts' {
  interface World extends GoodsState {}
}

const { maria, luis, valeria } = PEOPLE

/**
 * Builds ids from the last two characters of the user's id and the item, so they are the same on
 * every start: a user id ending in 07 gives "07-scrap". Users given items here must differ in
 * those two characters.
 */
const holding = (user_id: string, items: Record<string, number>) =>
  Object.entries(items).map(([item_key, quantity]): HeldItem => ({
    id: `${user_id.slice(-2)}-${item_key}`,
    user_id,
    item_key,
    quantity,
  }))

export const goodsState = (): GoodsState => ({
  heldItems: [
    ...holding(maria.id, { pulse_pistol: 1, founder_badge: 1 }),
    ...holding(luis.id, { scrap: 120, nova_blade_gold: 1, [VEHICLE]: 1 }),
    ...holding(valeria.id, { cryon_blue: 30, [VEHICLE]: 1 }),
  ],
  itemListings: [
    {
      id: 'listing-storage',
      seller_id: luis.id,
      item_key: 'blueprint_storage',
      quantity: 1,
      price: 60,
      currency: 'fuegos',
    },
    {
      id: 'listing-scrap',
      seller_id: valeria.id,
      item_key: 'scrap',
      quantity: 200,
      price: 2,
      currency: 'coins',
    },
    {
      id: 'listing-pistol',
      seller_id: luis.id,
      item_key: 'pulse_pistol',
      quantity: 2,
      price: 25,
      currency: 'fuegos',
    },
  ],
})

/**
 * Every held key must exist in `ITEM_KINDS`, since reading the rarity of a missing kind throws.
 * Whether an item can be traded is worked out here and not stored.
 */
export const itemsOf = ({ heldItems }: World, user: StoredUser): GameItem[] =>
  heldItems
    .filter(({ user_id }) => user_id === user.id)
    .map(({ id, item_key, quantity }) => ({
      id,
      item_key,
      quantity,
      ...ITEM_KINDS[item_key]!,
      is_tradable: isTradable(item_key),
      is_nft_eligible: ['epic', 'legendary'].includes(ITEM_KINDS[item_key]!.rarity),
    }))

export const countHeld = ({ heldItems }: World, user: StoredUser, item_key: string): number =>
  heldItems.find((row) => row.user_id === user.id && row.item_key === item_key)?.quantity ?? 0

/**
 * Also subtracts, when `takeItems` passes a negative quantity. It neither checks the result nor
 * removes a row that reaches zero; `takeItems` does both.
 */
export function give(world: World, user: StoredUser, item_key: string, quantity: number): void {
  const row = world.heldItems.find((held) => held.user_id === user.id && held.item_key === item_key)
  if (row) row.quantity += quantity
  else world.heldItems.push({ id: randomUUID(), user_id: user.id, item_key, quantity })
}

/** Takes all of these items from a user, or refuses and takes none. */
export function takeItems(world: World, user: StoredUser, items: Record<string, number>): void {
  const wanted = Object.entries(items)
  // All items are checked before the first is taken. With 120 scrap and 30 cryon held, a request
  // for 50 and 40 is refused over the cryon, and the scrap stays at 120.
  const missing = wanted.find(([key, quantity]) => countHeld(world, user, key) < quantity)
  if (missing) refuse(400, `Te falta ${ITEM_KINDS[missing[0]]?.item_name ?? missing[0]}`)
  for (const [key, quantity] of wanted) give(world, user, key, -quantity)
  // Drops rows that reached zero. This puts a new array in the world, so read `world.heldItems`
  // again after a call instead of keeping the old one.
  world.heldItems = world.heldItems.filter(({ quantity }) => quantity > 0)
}

/**
 * Takes an item that its owner sells or sends. The last vehicle must stay, as nobody could explore
 * without one.
 */
export function handOver(
  world: World,
  owner: StoredUser,
  item_key: string,
  quantity: number,
): void {
  const left = countHeld(world, owner, item_key) - quantity
  // If the owner has too few, `left` is negative and these rules are skipped; `takeItems` then
  // refuses with the message about the missing item.
  if (item_key === VEHICLE && left >= 0) {
    const planet = world.planets.find(({ user_id }) => user_id === owner.id)
    // At least one vehicle must stay for each open exploration. With 3 vehicles and 2
    // explorations, one can go (2 left), but not two (1 left). A user without a planet counts as
    // having none.
    if (left < (planet?.explorations.length ?? 0)) {
      refuse(409, 'Tu vehículo está en una expedición: reclama antes sus hallazgos')
    }
    if (left === 0) refuse(409, 'Es tu último vehículo: sin él no podrías explorar')
  }
  takeItems(world, owner, { [item_key]: quantity })
}

/** The games say "fuegos" for the wallet's "fires". */
export const coinOf = (currency: ItemListing['currency']): Coin =>
  currency === 'fuegos' ? 'fires' : 'coins'

/**
 * Swaps the seller's id for a username and puts the price in a field named after its currency: 60
 * in "fuegos" becomes `price_fuegos: 60`, with no `price_coins`.
 */
export const listingsOf = ({ itemListings, users }: World): ItemListing[] =>
  itemListings.map(({ seller_id, price, ...listing }) => ({
    ...listing,
    ...ITEM_KINDS[listing.item_key]!,
    seller_name: users.find(({ id }) => id === seller_id)?.username ?? '',
    [listing.currency === 'fuegos' ? 'price_fuegos' : 'price_coins']: price,
  }))

const MAX_QUANTITY = 1_000_000

export const checkedQuantity = (quantity: unknown): number =>
  isWholeBetween(quantity, 1, MAX_QUANTITY) ? quantity : refuse(400, 'Cantidad no válida')

/** Offers an item on the market. It leaves its owner's inventory at once. */
export function offer(world: World, seller: StoredUser, body: Record<string, unknown>): void {
  const item_key = String(body.item_key)
  const quantity = checkedQuantity(body.quantity)
  // Rounds to two decimals before the range check, so 0.004 becomes 0 and is refused. The check is
  // written as a negated condition because NaN, from a price that is no number, fails both
  // comparisons.
  const price = Math.round(Number(body.price) * 100) / 100
  if (!(price > 0 && price < 1e9)) refuse(400, 'Precio no válido')
  if (!(item_key in ITEM_KINDS) || !isTradable(item_key)) refuse(400, 'Este activo no se vende')
  // Must succeed before the listing is added; otherwise units the seller doesn't have could be put
  // up for sale.
  handOver(world, seller, item_key, quantity)
  // Any value other than "fuegos" means coins.
  const currency = body.currency === 'fuegos' ? 'fuegos' : 'coins'
  world.itemListings.unshift({
    id: randomUUID(),
    seller_id: seller.id,
    item_key,
    quantity,
    price,
    currency,
  })
}

/** Sells an offer: moves its money and its item, and tells the seller. */
export function buy(
  backend: Backend,
  buyer: StoredUser,
  listingId: WireId,
  wanted: unknown = 1,
): { seller_id: string; report: string } {
  const { world } = backend
  const quantity = checkedQuantity(wanted)
  const listing = world.itemListings.find(({ id }) => sameId(id, listingId))
  if (!listing) return refuse(404, 'Esta publicación ya no está disponible')
  if (listing.seller_id === buyer.id) refuse(400, 'No puedes comprar tu propia publicación')
  if (listing.quantity < quantity) refuse(409, `Solo quedan ${listing.quantity}`)
  const seller = userIn(world, listing.seller_id)
  const { item_name } = ITEM_KINDS[listing.item_key]!
  // The total is for all units wanted: two pistols at 25 cost 50 Fires.
  const [coin, total] = [coinOf(listing.currency), cents(listing.price * quantity)]
  // The buyer pays first. If this throws, the seller's balance, the items and the listing are
  // still untouched.
  move(world, buyer, coin, -total, 'game_spend', `${item_name} x${quantity}`)
  // If the seller's account can't be found, the sale goes on and nobody is credited.
  if (seller) move(world, seller, coin, total, 'transfer_in', `${item_name} x${quantity}`)
  give(world, buyer, listing.item_key, quantity)
  // Changes the stored listing itself, so a partial sale leaves the rest on offer: 200 scrap less
  // 50 leaves 150. The next line removes a listing that has sold out.
  listing.quantity -= quantity
  world.itemListings = world.itemListings.filter((one) => one.quantity > 0)
  const report = `@${buyer.username} compró ${item_name} x${quantity} por ${total} ${coin === 'fires' ? 'Fuegos' : 'Coins'}.`
  // Comes last, so the seller hears only of a sale that went through. The link opens the wallet on
  // the currency that was paid.
  deliver(backend, listing.seller_id, {
    title: 'Vendiste un activo',
    content: report,
    category: 'games',
    message_type: 'activo',
    metadata: { url: paths.wallet({ tab: coin }) },
  })
  return { seller_id: listing.seller_id, report }
}
