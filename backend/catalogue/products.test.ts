/*
 * Checks through real calls which picture of a product comes first, and what its joint owners are
 * told. Both tests share one world, but use different products of the store. The second is one
 * long story: its counts of messages build on all the steps before, so a step that is moved or
 * added changes the numbers expected later.
 */
import { expect, test } from 'vitest'
import { shownImageUrls } from '@/store/products/productImages'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE, STORES } from '../server/people.ts'

const { world, call } = await ownBackend()
const STORE = `/store/${STORES.espiga.id}`

test('a picture from a purchase or an imported file becomes the first in the shop', async () => {
  const [product] = world.stores.find(({ id }) => id === STORES.espiga.id)!.products
  const { id } = product!
  await call('luis', `PATCH /store/product/${id}`, { image_url: '/a.png', image_urls: ['/a.png'] })
  // Compares the paths alone. The base address is there because URL can't read a relative one
  // without it.
  const shown = () => shownImageUrls(product!).map((url) => new URL(url, 'http://x').pathname)
  // Names a single picture, as the purchase form does. The earlier one must move back and not
  // vanish.
  await call('luis', `PATCH ${STORE}/products/${id}`, { image_url: '/b.png' })
  expect(shown()).toEqual(['/b.png', '/a.png'])
  const products = [{ id, image_url: '/c.png' }]
  await call('luis', `POST ${STORE}/products/bulk`, { products, strategy: 'update' })
  expect(shown()).toEqual(['/c.png', '/b.png', '/a.png'])
})

test('joint owners need an account for messages about sales, and are shown to the store alone', async () => {
  const [, product] = world.stores.find(({ id }) => id === STORES.espiga.id)!.products
  const share = (...conjunto_user_ids: string[]) =>
    call('luis', `PATCH /store/product/${product!.id}`, { conjunto_user_ids })
  await share(PEOPLE.rosa.id, PEOPLE.maria.id)
  // One owner without an account refuses the whole save, so both earlier owners must still be
  // there.
  const { error } = await share(PEOPLE.rosa.id, 'cliente-pedro')
  expect(error).toContain('Pedro Salas no tiene una cuenta')
  expect(product!.conjunto_users?.map(({ id }) => id)).toEqual([PEOPLE.rosa.id, PEOPLE.maria.id])
  const inShop = JSON.stringify(await call(null, `GET /store/by-slug/${STORES.espiga.slug}`))
  expect(inShop).toContain(product!.name)
  expect(inShop, 'visitors don’t see the owners').not.toContain(PEOPLE.rosa.id)

  // Counts read and unread messages alike, so a number here never falls when a message is marked
  // as read.
  const told = (name: 'rosa' | 'maria', what = 'ya no vende') =>
    world.inboxMessages.filter(
      ({ user_id, title }) => user_id === PEOPLE[name].id && title.includes(what),
    ).length
  // The PIN has to be the one that inventoryState gives this store.
  const loss = { product_id: product!.id, qty: 1, type: 'loss', note: '', store_pin: '2468' }
  await call('luis', `POST /store/inventory/${STORES.espiga.id}/gift-loss`, loss)
  expect(told('rosa', 'una pérdida')).toBe(1)
  await share(PEOPLE.maria.id)
  // A save that doesn't touch the owners must not tell Rosa a second time.
  await call('luis', `PATCH /store/product/${product!.id}`, { stock: 5 })
  expect([told('rosa'), told('maria')]).toEqual([1, 0])
  await share(PEOPLE.rosa.id, PEOPLE.maria.id)
  const left = world.inboxMessages.find(({ title }) => title.includes('ya no vende'))
  expect(left?.is_read, 'Rosa is an owner again').toBe(true)
  await share(PEOPLE.maria.id)
  // Leaves the price at 12, which the messages further down give as the price before.
  for (const price_usdt of [9, 12]) {
    await call('luis', `PATCH /store/product/${product!.id}`, { price_usdt })
  }
  expect(told('maria', 'bajó el precio')).toBe(0)
  // Maria is the one owner left, so the lower price is news to her and not to Rosa.
  const products = [{ id: product!.id, price_usdt: 6 }]
  await call('luis', `POST ${STORE}/products/bulk`, { products, strategy: 'update' })
  expect([told('rosa', 'bajó el precio'), told('maria', 'bajó el precio')]).toEqual([0, 1])
  // Takes the prices out of each unread message: the first line of its content, from the first «:
  // » to the next one.
  const unread = () =>
    world.inboxMessages.flatMap(({ title, content, is_read }) =>
      title.includes('bajó el precio') && !is_read ? content.split('\n')[0]!.split(': ')[1] : [],
    )
  // This raises the price from 6 to 10, yet it is still under 12. The one unread message must give
  // the new price and keep the old comparison.
  await call('luis', `PATCH /store/product/${product!.id}`, { price_usdt: 10 })
  expect(unread()).toEqual(['$10,00, antes $12,00'])
  // Back at 12 nothing is cheaper any more, so no message may stay unread.
  await call('luis', `PATCH /store/product/${product!.id}`, { price_usdt: 12 })
  expect(unread()).toEqual([])
  // Half of 12 is 6. The corrected offer takes off a quarter, which gives 9, and ending the first
  // offer mustn't disturb that.
  const offer = { title: 'Mitad de precio', product_id: product!.id, discount_percent: 50 }
  const { id } = await call('luis', `POST /gran-tarvo-offers/store/${STORES.espiga.id}`, offer)
  expect(unread()).toEqual(['$6,00, antes $12,00'])
  const corrected = { ...offer, title: 'Un cuarto menos', discount_percent: 25 }
  const next = await call('luis', `POST /gran-tarvo-offers/store/${STORES.espiga.id}`, corrected)
  await call('luis', `PATCH /gran-tarvo-offers/${id}`, { is_active: false })
  expect(unread(), 'the second offer still counts').toEqual(['$9,00, antes $12,00'])
  await call('luis', `PATCH /gran-tarvo-offers/${next.id}`, { is_active: false })
  expect(unread()).toEqual([])
  // The same product stands twice in the purchase, but one message is expected.
  const bought = { product_id: product!.id, quantity: 5, total_cost_usdt: 30, sale_price_usdt: 11 }
  await call('luis', `POST ${STORE}/inventory/purchases`, { items: [bought, bought] })
  expect(unread()).toEqual(['$11,00, antes $12,00'])
  // The first copy keeps its name and is deleted in silence. The second is renamed, made cheaper
  // and stripped of its owners in one save, which is silent too because the name before it still
  // marked a copy.
  for (const change of [{}, { name: 'Pan pequeño', price_usdt: 1, conjunto_user_ids: [] }]) {
    const { product: copy } = await call('luis', `POST /store/product/${product!.id}/duplicate`)
    await call('luis', `PATCH /store/product/${copy.id}`, change)
    await call('luis', `POST ${STORE}/products/bulk-delete`, { product_ids: [copy.id] })
  }
  expect(told('maria'), 'changes to a copy are no news').toBe(0)
  await call('luis', `POST ${STORE}/products/bulk-delete`, { product_ids: [product!.id] })
  // Rosa was taken off the owners twice, and Maria loses her share now, with the product itself.
  expect([told('rosa'), told('maria')]).toEqual([2, 1])
})
