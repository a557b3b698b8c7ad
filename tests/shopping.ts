/*
 * Prepares carts, bookings and offers for the shop tests and performs the steps that they share.
 * Some functions write straight into the simulated back end's world or the browser's storage,
 * others press buttons as a user would. A stored cart takes effect at the next page load, so
 * fillCart must run before the page is opened, for example by openCart, after which payWith can
 * follow.
 */
import type { Page } from '@playwright/test'
import type { Backend } from '../backend/server/backend.ts'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import type { CartLine } from '../src/store/orders/cartRecords.ts'
import { addLine, type CartAddition } from '../src/storefront/globalCart/cartLines.ts'
import { signInAs } from './app.ts'

interface Wanted extends Omit<CartAddition, 'product'> {
  slug?: string
  product: string
  /** The names of the chosen options. */
  options?: string[]
}

/** Leaves a cart in the browser, as from an earlier visit. */
export async function fillCart(
  page: Page,
  backend: Backend,
  person: PersonName | null,
  wanted: Wanted[],
): Promise<void> {
  // Only the test's own orders are counted.
  backend.world.orders.length = 0
  // Each line goes through the app's own addLine, so the stored cart has the form that the app
  // itself writes. An unknown slug or product id makes the test throw here.
  const lines = wanted.reduce<CartLine[]>(
    (cart, { slug, product: id, options = [], ...fields }) => {
      const store = backend.world.stores.find((known) => known.slug === (slug ?? 'la-espiga'))!
      const product = store.products.find((known) => known.id === id)!
      return addLine(cart, {
        product,
        modifiers: (product.modifiers ?? []).filter(({ name }) => options.includes(name)),
        store: { id: store.id, name: store.name, slug: store.slug },
        ...fields,
      }).lines
    },
    [],
  )
  await page.addInitScript(
    ([key, cart]) => {
      localStorage.setItem('push_permission_modal_shown', 'true')
      // The script runs again at every load. An existing cart is left alone, so changes made by
      // the page survive a reload.
      if (!localStorage.getItem(key)) localStorage.setItem(key, cart)
    },
    [
      `tq_global_store_cart_v1:${person ? PEOPLE[person].id : 'anon'}`,
      JSON.stringify(lines),
    ] as const,
  )
}

export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name })
export const confirmButton = (page: Page) => button(page, 'Confirmar pedido')

/**
 * Without options Maria opens the cart. An explicit null for as skips the sign-in and opens it as
 * a visitor.
 */
export async function openCart(
  page: Page,
  { as: person = 'maria', slug = 'la-espiga' }: { as?: PersonName | null; slug?: string } = {},
): Promise<void> {
  if (person) await signInAs(page, person)
  await page.goto(`/store/${slug}`)
  await button(page, /Abrir carrito/).click()
}

/** Opens the payment and covers the total with one method. */
export async function payWith(page: Page, method: string): Promise<void> {
  await button(page, 'PAGAR AHORA').click()
  await page.getByLabel('Método de pago').selectOption({ label: method })
  await button(page, 'Insertar monto total').click()
}

export const firesOf = (backend: Backend, name: PersonName) =>
  backend.world.users.find(({ username }) => username === name)!.fires_balance

/** Reserves a time far in the future, as the booking dialog does. */
export function holdSlot(
  { world }: Backend,
  hold_id: string,
  service_product_id = 'brisa-manicure',
) {
  const slot = {
    staff_id: 'daniela',
    start_at: '2099-01-05T14:00:00.000Z',
    end_at: '2099-01-05T15:00:00.000Z',
  }
  // Infinity means that the hold never runs out during a test. The caller gets the slot back
  // without that field.
  world.appointments.push({ ...slot, id: hold_id, service_product_id, held_until: Infinity })
  return { hold_id, ...slot }
}

/** María has claimed an offer for half the price of one cachito. */
export function claimOffer({ world }: Backend) {
  const offer = world.offerTerms[0]!
  const ogt = { offer_id: offer.id, claim_id: 'c1', discount_percent: 50 }
  // The back end's record adds the owner, the product and the quantity. The caller gets only the
  // three fields in ogt, with the offer.
  const claim = { ...ogt, user_id: PEOPLE.maria.id, product_id: 'espiga-cachito', quantity: 1 }
  world.offerClaims.set('c1', claim)
  return { offer, ogt }
}
