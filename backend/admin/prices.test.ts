/*
 * Tests the prices that administrators set for rides and for one store's deliveries, by saving
 * settings and then asking for quotes or placing orders as a customer, driver or store owner.
 * Prices are in USDT and wallets in Fires, at 100 Fires for 1 USDT in the expected numbers. The
 * tests count on the usual settings at their start: the first ends with rides switched off, and
 * the next creates one. Some set `world` directly to get an exact balance or an old order.
 */
import { expect, test } from 'vitest'
import type { DeliveryPricing, TransportPricing } from '@/admin/priceRecords'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, STORES } from '../server/people.ts'
import { personIn } from '../server/users.ts'
import { pointOfStore } from '../store/delivery.ts'
import { accountOf } from '../store/storeMoney.ts'
import { locate } from '../transport/places.ts'

const { world, call } = await ownBackend()

const saveRides = (change: Partial<TransportPricing>) =>
  call('admin', 'PATCH /admin/transport/pricing', change)
/**
 * The patch is merged into the store's current settings, so within a test whatever one call saves
 * still counts in the next unless it is overwritten.
 */
const saveDelivery = (config_patch: Partial<DeliveryPricing>) =>
  call('admin', 'PATCH /admin/ubicacion/config', { store_id: STORES.espiga.id, config_patch })

const RIDE = {
  kind: 'ride',
  from_location: { address: 'Plaza Altamira' },
  to_location: { address: 'Petare' },
  vehicle_type: 'moto',
}
const quoteRide = async (vehicle_type = 'moto') =>
  (await call('maria', 'POST /transport/quote', { ...RIDE, vehicle_type })).quote

test('saved prices hold from the next ride on, and those of its vehicle come first', async () => {
  await saveRides({
    base_fee_usdt: 2,
    per_km_usdt: 0,
    per_min_usdt: 0,
    platform_commission_rate: 0.2,
    platform_commission_max_usdt: 0.5,
    vehicle_pricing: {
      moto: { base_fee_usdt: 3, platform_commission_max_usdt: null },
      van: { max_fee_usdt: 1.5 },
      bicicleta: { enabled: false },
    },
  })
  const shares = async (vehicle: string) => {
    const { gross_fare_fires, platform_commission_fires, driver_payout_fires } =
      await quoteRide(vehicle)
    return [gross_fare_fires, platform_commission_fires, driver_payout_fires]
  }
  // A motorcycle's own base fee of 3 gives 300 Fires, and 20 % of that is 60. The shared limit of
  // 0.5 USDT would stop the commission at 50, but this vehicle's `null` lifts it.
  expect(await shares('moto')).toEqual([300, 60, 240])
  // The saved `vehicle_pricing` replaces the whole earlier one, so cars lose their own rates and
  // take the shared base fee of 2. Their commission of 40 stays below the limit of 50.
  expect(await shares('carro')).toEqual([200, 40, 160])
  // The van's own maximum of 1.5 cuts the shared fee of 2.
  expect(await shares('van')).toEqual([150, 30, 120])
  expect(
    await call('maria', 'POST /transport/quote', { ...RIDE, vehicle_type: 'bicicleta' }),
  ).toMatchObject({ refused: 409 })
  await saveRides({ is_enabled: false })
  expect(await call('maria', 'POST /transport/create', RIDE)).toMatchObject({ refused: 409 })
})

test('a ride under way keeps the terms that its driver accepted', async () => {
  const { request } = await call('maria', 'POST /transport/create', RIDE)
  await call('carlos', `POST /transport/${request.id}/accept`)
  // At the new rate the driver would keep a tenth of the boosted fare. The expected nine tenths
  // show that the boost is shared out by the terms from before this change.
  await saveRides({ platform_commission_rate: 0.9 })
  const boosted = await call('maria', `POST /transport/${request.id}/boost`, { add_fires: 100 })
  const { gross_fare_fires, driver_payout_fires } = boosted.request.pricing_snapshot
  expect(driver_payout_fires).toBeCloseTo(gross_fare_fires * 0.9, 2)
  expect(boosted.request).not.toHaveProperty('terms')
})

test('impossible prices are refused, and the old ones stay', async () => {
  const before = world.transportPricing
  // The form shows only one vehicle at a time, so the message names it.
  expect(
    await saveRides({ vehicle_pricing: { van: { min_fee_usdt: 9, max_fee_usdt: 5 } } }),
  ).toEqual({
    refused: 400,
    error: 'La tarifa mínima supera la máxima en «van»',
  })
  // Each change fails once it is merged with the current prices. The last one looks harmless
  // alone, but a maximum of 0.5 for motorcycles is below the shared minimum of 1. A rate of 10 is
  // refused because rates are fractions, so 10 % is 0.1.
  for (const change of [
    { base_fee_usdt: -1 },
    { min_fee_usdt: 5, max_fee_usdt: 4 },
    { platform_commission_rate: 10 },
    { platform_commission_min_usdt: 3 },
    { vehicle_pricing: { moto: { max_fee_usdt: 0.5 } } },
  ]) {
    expect((await saveRides(change)).refused).toBe(400)
  }
  for (const bands of [[], [{ max_km: 0, fee_usdt: 1 }]]) {
    expect((await saveDelivery({ mode: 'bands', bands })).refused).toBe(400)
  }
  // Compares the object itself, not its contents: an accepted change would have put a new object
  // in its place.
  expect(world.transportPricing).toBe(before)
})

/**
 * The wider band comes first, so taking the first one that fits would charge 4 for 1.4 km. The
 * expected price of 1 needs the nearest limit that still covers the distance.
 */
const BANDS = [
  { max_km: 8, fee_usdt: 4 },
  { max_km: 3, fee_usdt: 1 },
]
/** About 1.4, 4.2 and 14 km from the store. */
const PLACES = ['10.4925,-66.8660', '10.4925,-66.8858', '10.4925,-66.9552']
const TOO_FAR = 'La tienda no llega hasta esa dirección'

// Each case gives the price or refusal for the three places, in order of distance. The per-km case
// has a base of 10 and nothing per km, so its cap of 6 decides everywhere. With bands up to 8 km,
// 14 km is too far unless a fallback fee is set. A maximum distance refuses it even at a flat fee.
// The subtotal of 10 equals the limit for free delivery, which is enough to reach it.
test.each<[string, Partial<DeliveryPricing>, unknown[]]>([
  ['flat', { mode: 'flat', flat_fee_usdt: 2.5 }, [2.5, 2.5, 2.5]],
  [
    'per km, with a cap',
    { mode: 'per_km', base_fee_usdt: 10, per_km_usdt: 0, max_fee_usdt: 6 },
    [6, 6, 6],
  ],
  ['by bands', { mode: 'bands', bands: BANDS }, [1, 4, TOO_FAR]],
  ['beyond its bands', { mode: 'bands', bands: BANDS, fallback_fee_usdt: 9 }, [1, 4, 9]],
  [
    'within its reach',
    { mode: 'flat', flat_fee_usdt: 1, max_delivery_distance_km: 5 },
    [1, 1, TOO_FAR],
  ],
  ['free', { mode: 'flat', flat_fee_usdt: 1, free_delivery_from_usdt: 10 }, [0, 0, 0]],
  ['switched off', { enabled: false }, Array(3).fill('La tienda no hace delivery por ahora')],
])(
  'a delivery %s has the same price in the shop and in the console',
  async (_, change, expected) => {
    await saveDelivery(change)
    const [shop, console] = [[] as unknown[], [] as unknown[]]
    for (const address of PLACES) {
      const asked = { store_id: STORES.espiga.id, subtotal_usdt: 10 }
      const bought = await call('maria', 'POST /store/order/delivery-quote', {
        ...asked,
        delivery_info: { address },
      })
      const tried = await call('admin', 'POST /admin/ubicacion/quote', {
        ...asked,
        to_address: address,
      })
      // `??` keeps a fee of 0, which `||` would replace with the missing error.
      shop.push(bought.fee_usdt ?? bought.error)
      console.push(tried.fee_usdt ?? tried.error)
    }
    expect(shop).toEqual(expected)
    expect(console).toEqual(expected)
  },
)

test('the price that a store has set itself holds until the console saves another', async () => {
  const deliver = async () => {
    const asked = { store_id: STORES.espiga.id, delivery_info: { address: PLACES[0] } }
    const { fee_usdt, distance_km } = await call('maria', 'POST /store/order/delivery-quote', asked)
    return { fee_usdt, distance_km }
  }
  const own = `/store/${STORES.espiga.id}/delivery-settings`
  // The values are strings, and an empty one means that the store sets no such price. The rate per
  // km is in Fires, so `50` adds 0.5 USDT for each km, while the total is in USDT.
  const saveOwn = (customKmRate: string, customTotalFare = '') =>
    call('luis', `POST ${own}`, { customKmRate, customTotalFare, customValhallaFare: '' })
  await saveDelivery({ enabled: true, mode: 'flat', flat_fee_usdt: 2 })

  await saveOwn('50')
  const { fee_usdt, distance_km } = await deliver()
  expect(fee_usdt).toBeCloseTo(distance_km * 0.5, 2)
  await saveOwn('50', '4')
  await saveDelivery({ max_fee_usdt: 3.5 })
  // The store's total of 4 counts instead of its rate per km, and the console's new maximum cuts
  // it to 3.5. Saving just a limit leaves the store's own price in force.
  expect(await deliver()).toMatchObject({ fee_usdt: 3.5 })
  await saveDelivery({ flat_fee_usdt: 1, max_fee_usdt: null })
  // This time the console has changed the flat fee, which is a price and not a limit, so the
  // store's own settings are dropped and the next request for them finds none.
  expect(await deliver()).toMatchObject({ fee_usdt: 1 })
  expect(await call('luis', `GET ${own}`)).toEqual({})
  await saveOwn('', '4')
  await saveOwn('')
  expect(await deliver()).toMatchObject({ fee_usdt: 1 })
  expect((await saveOwn('0')).refused).toBe(400)
  // Without an own price the platform's counts again, even if one of its limits has changed meanwhile.
  await saveOwn('', '4')
  await saveDelivery({ max_delivery_distance_km: 900 })
  expect(await deliver()).toMatchObject({ fee_usdt: 4 })
  await saveOwn('')
  expect(await deliver()).toMatchObject({ fee_usdt: 1 })

  const offers = async () =>
    (await call('maria', `GET /store/by-slug/${STORES.espiga.slug}`)).store.can_do_delivery
  expect(await offers()).toBe(true)
  await saveDelivery({ enabled: false })
  expect(await offers()).toBe(false)
})

test("nobody can order a delivery that the store's wallet can't pay", async () => {
  // The address used below lies beyond the 2 km band, so its delivery costs the fallback fee of 5
  // USDT, or 500 Fires. A nearby one would cost 100.
  await saveDelivery({ enabled: true, mode: 'bands', bands: [{ max_km: 2, fee_usdt: 1 }] })
  await saveDelivery({ fallback_fee_usdt: 5, max_fee_usdt: null, max_delivery_distance_km: null })
  const account = accountOf(world, STORES.espiga.id)
  const before = account.balance
  const [store_id, address] = [STORES.espiga.id, '10.60,-66.90']
  const order = {
    store_id,
    type: 'delivery',
    items: [{ product_id: 'espiga-cachito', quantity: 1, modifiers: [], doc_forms: [] }],
    payment_method: { source: 'storefront', cash_usdt: 20 },
    delivery_info: { address },
  }
  // Returns whether the store offers delivery, then the refusals of a customer's quote, a
  // customer's order and the owner's quote; `undefined` means accepted. A round that succeeds also
  // places an order, which changes what the next round can spend.
  const tries = async () => {
    const { store } = await call('luis', `GET /store/owner/${STORES.espiga.slug}`)
    const answers = [
      await call('maria', 'POST /store/order/delivery-quote', {
        store_id,
        delivery_info: { address },
      }),
      await call('maria', 'POST /store/order/create', order),
      // The store's owner can always ask for a price.
      await call('luis', 'POST /transport/quote', {
        kind: 'delivery',
        store_id,
        to_location: { address },
      }),
    ]
    return [store.can_do_delivery, ...answers.map(({ refused }) => refused)]
  }
  // 99 Fires can't pay even the cheapest delivery, so the store offers none. With 499 it offers
  // delivery again, but still can't pay for this address.
  account.balance = 99
  expect(await tries()).toEqual([false, 400, 400, undefined])
  account.balance = 499
  expect(await tries()).toEqual([true, 400, 400, undefined])
  const debts = { owedToPlatform: account.owedToPlatform, owedToSellers: account.owedToSellers }
  Object.assign(account, { owedToPlatform: 0, owedToSellers: {} })
  const withdraw = async (amount_fires: number) => {
    const wallet = `/store/${store_id}/wallet`
    const { refused } = await call('luis', `POST ${wallet}/withdraw-to-owner`, {
      amount_fires,
      target_user_id: PEOPLE.luis.id,
    })
    return refused
  }
  // Exactly 500 is enough for the first round. Its order then ties up the whole balance, and the
  // second round fails.
  account.balance = 500
  expect(await tries()).toEqual([true, undefined, undefined, undefined])
  // The order's driver will be paid out of the same wallet.
  expect(await tries()).toEqual([false, 400, 400, undefined])
  account.balance = 510
  // Of the 510 Fires, 500 are held for the waiting order, so 10 can be withdrawn but not 11.
  expect([await withdraw(11), await withdraw(10)]).toEqual([400, undefined])
  // The store doesn't answer the order, so after two days it no longer counts.
  world.orders.at(-1)!.created_at = new Date(Date.now() - 3 * 86_400_000).toISOString()
  expect(await tries()).toEqual([true, undefined, undefined, undefined])
  // The previous round has placed another order for 500, so it takes 1000 to afford one more.
  account.balance = 1000
  expect(await tries()).toEqual([true, undefined, undefined, undefined])
  Object.assign(account, { balance: before, ...debts })
})

// The same street name can exist in several cities, so a store's city outside Caracas outweighs a
// street that the map knows in the capital. Without a city, the one named in the address does the
// same, as in the last case.
test.each([
  ['Mérida', 'Av. Libertador', 'Mérida'],
  ['Mérida', 'Calle sin nombre', 'Mérida'],
  ['Caracas', 'Av. Libertador, Chacao', 'Av. Libertador'],
  [undefined, 'Petare', 'Petare'],
  [undefined, 'Av. Libertador con calle 8, Mérida', 'Mérida'],
])('a store in %s, at «%s», is on the map at %s', (city, address, place) => {
  // A copy, so that the store in `world` keeps its real location.
  const store = { ...world.stores[0]!, location: { city, address } }
  expect(pointOfStore(store)).toEqual(locate(place))
})

test('a store pays the driver of a free delivery, at the price on the day of the order', async () => {
  await saveDelivery({ mode: 'flat', flat_fee_usdt: 3, free_delivery_from_usdt: 1 })
  const { order } = await call('maria', 'POST /store/order/create', {
    store_id: STORES.espiga.id,
    type: 'delivery',
    items: [{ product_id: 'espiga-cachito', quantity: 1, modifiers: [], doc_forms: [] }],
    payment_method: { source: 'storefront', cash_usdt: 1.5 },
    delivery_info: { address: PLACES[0] },
  })
  // The order of 1.5 USDT is over the limit of 1 for free delivery, so the buyer pays no fee. The
  // trip still costs 3, which the store owes.
  expect(order).toMatchObject({ total_usdt: 1.5, invoice: { delivery_fee_usdt: 0 } })
  await saveDelivery({ enabled: false })
  await call('luis', `POST /store/order/${order.id}/status`, { status: 'confirmed' })
  const waiting = await call('carlos', 'GET /store/order/delivery/active')
  // The earnings that a driver reads in the list are what the trip pays.
  expect(waiting).toContainEqual(expect.objectContaining({ id: order.id, delivery_fee_usdt: 2.7 }))
  const before = accountOf(world, STORES.espiga.id).balance
  await call('carlos', `POST /store/order/delivery/${order.id}/accept-driver`)
  // The store pays the full 300 Fires, of which the driver gets 270 after the commission of 10 %.
  // Switching delivery off in between has changed neither.
  expect(accountOf(world, STORES.espiga.id).balance).toBe(before - 300)
  expect(world.rides[0]).toMatchObject({
    driver_user_id: personIn(world, PEOPLE.carlos.id).id,
    pricing_snapshot: { driver_payout_fires: 270 },
  })
})
