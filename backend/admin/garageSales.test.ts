/*
 * Checks when a neighbour's post has to go back to the staff, and what a neighbour is told when
 * their garage sale is hidden or shown. Valeria writes posts as the seller, the admin decides on
 * them, and the answers and inbox show the result.
 */
import { expect, test } from 'vitest'
import { garageStoreId } from '../market/garageSeed.ts'
import { ownBackend } from '../server/ownBackend.ts'
import { PEOPLE } from '../server/people.ts'

const { world, call } = await ownBackend()

test('a rejected post that is renamed waits for staff again', async () => {
  const posts = '/user-garage-sales/products'
  const post = { description: '', price_usdt: 40, product_type: 'product', stock: 1 }
  const write = (route: string, name: string) =>
    call('valeria', route, { ...post, name, image_urls: [], location_id: 1 })
  const { id } = await write(`POST ${posts}`, 'Réplica')
  await call('admin', `POST /admin/garage-sales/moderate/${id}`, { action: 'reject' })
  // The first new name takes the post from rejected to pending, the second changes one that is
  // pending already.
  for (const name of ['Reloj', 'Reloj suizo']) {
    const renamed = await write(`PUT ${posts}/${id}`, name)
    expect(renamed).toMatchObject({ moderation_status: 'pending' })
  }
  const queue = await call('admin', 'GET /admin/garage-sales/moderation-queue')
  // Two edits must leave a single entry in the queue, with the latest name.
  expect(queue).toMatchObject([{ name: 'Reloj suizo' }])
})

test('an approved post waits for staff again after a new picture, but not after a new price', async () => {
  const post = { description: '', product_type: 'product', stock: 1, location_id: 1 }
  // Name and description stay the same in each call, so just the price or the picture can cause a
  // new check.
  const write = (route: string, price_usdt: number, picture: string) =>
    call('valeria', route, {
      ...post,
      name: 'Pistola de silicón',
      price_usdt,
      image_urls: [`/uploads/${picture}.webp`],
    })
  const posts = '/user-garage-sales/products'
  const { id } = await write(`POST ${posts}`, 5, 'pegamento')
  await call('admin', `POST /admin/garage-sales/moderate/${id}`, { action: 'approve' })
  const put = `PUT ${posts}/${id}`
  // The picture is the approved one, so going from 5 to 4 keeps the approval.
  expect(await write(put, 4, 'pegamento')).toMatchObject({ moderation_status: 'approved' })
  // Now the price stays at 4 and the picture alone differs.
  expect(await write(put, 4, 'arma')).toMatchObject({ moderation_status: 'pending' })
})

test('a neighbour reads that their garage sale was hidden, and that it is visible again', async () => {
  const hide = (is_hidden: boolean) =>
    call('admin', `PATCH /store/${garageStoreId(PEOPLE.valeria.id)}/settings`, { is_hidden })
  // Hides the sale twice and then shows it, so the last message must be the good news.
  for (const is_hidden of [true, true, false]) await hide(is_hidden)
  const told = world.inboxMessages.filter(({ user_id }) => user_id === PEOPLE.valeria.id)
  // The newest message comes first, hence the reverse order of events.
  expect(told.slice(0, 2).map(({ title }) => title)).toEqual([
    'Tu venta de garaje se ve otra vez',
    'La plataforma ocultó tu venta de garaje',
  ])
})
