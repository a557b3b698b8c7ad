import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { afterCharge } from '../checkout/useCheckout'
import { addToPosCart, type Cart, isSameGoods, lineOf } from '../sale/cart'
import { createCounter, type TableAccount } from '../sale/sale'
import { guestBookOf } from './guestBook'
import { releasesOf } from './releases'
import { hasUnsavedLines, Tables } from './Tables'
import type { TableTabs } from './tableTabs'

vi.spyOn(console, 'warn').mockImplementation(() => undefined)

const DISHES = ['pan', 'café'].map((name) => [lineOf({ id: name, name, price_usdt: 1 })])
const shown = (cart: Cart) => cart.map(({ quantity, name }) => `${quantity} ${name}`).toSorted()

/** The same numbers for the same seed, so that a failure can be looked at. */
function diceOf(seed: number) {
  let state = seed
  return (sides: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7f_ff_ff_ff
    return (state >> 12) % sides
  }
}

/** A cashier presses whatever there is, on a bad network, and at last has everybody pay. */
async function evening(seed: number) {
  const dice = diceOf(seed)
  const accounts = new Map<string, TableAccount>()
  const accountOf = (label: string) => accounts.get(label) ?? { lines: [], version: 1 }
  let isNetBad = true
  const fail = (chance: number) => {
    if (isNetBad && dice(chance) === 0) throw new HttpFailure('PUT', '')
  }
  const tabs: TableTabs = {
    async read(label) {
      fail(6)
      return accountOf(label)
    },
    async write(label, lines, version) {
      fail(12)
      if (version !== accountOf(label).version) throw new HttpFailure('PUT', '', 409)
      accounts.set(label, { lines, version: version! + 1 })
      fail(6)
      return accountOf(label)
    },
  }
  const releases = releasesOf(`evening ${seed}`)
  const guests = guestBookOf({ read: () => null, write: () => undefined })
  let counter = createCounter('Mesa 1')
  let tables = new Tables(counter, tabs, releases, guests)
  let ordered: Cart = []
  let paid: Cart = []

  const order = () => {
    const dish = DISHES[dice(2)]!
    ordered = addToPosCart(ordered, dish)
    counter.change(({ cart }) => ({ cart: addToPosCart(cart, dish) }))
  }
  const goTo = async (label: string) => {
    const isLeaving = label !== counter.sale().table_label
    if (isLeaving && hasUnsavedLines(counter.sale()) && !(await tables.save())) return
    await tables.load(label)
  }
  const pay = async () => {
    const { cart } = counter.sale()
    await tables.bringUpToDate()
    const sale = counter.sale()
    if (cart.length === 0 || !isSameGoods(sale.cart, cart)) return
    paid = addToPosCart(paid, sale.cart)
    counter.change((now) => afterCharge(now, sale))
    await tables.release(sale)
  }
  const reload = async () => {
    counter = createCounter('Mesa 1', counter.sale())
    tables = new Tables(counter, tabs, releases, guests)
    await tables.start()
  }

  const presses: (() => Promise<void> | void)[] = [
    order,
    order,
    order,
    pay,
    reload,
    () => goTo('Mesa 1'),
    () => goTo('Mesa 2'),
  ]
  await tables.start()
  for (let count = 0; count < 12; count++) await presses[dice(presses.length)]!()
  isNetBad = false
  for (const label of ['Mesa 1', 'Mesa 2', 'Mesa 1', 'Mesa 2']) {
    await goTo(label)
    await pay()
  }
  return { ordered: shown(ordered), paid: shown(paid) }
}

test('whatever is ordered at the tables is paid once, in any order of presses', async () => {
  vi.useFakeTimers()
  for (let seed = 1; seed <= 500; seed++) {
    const { ordered, paid } = await evening(seed)
    expect(paid, `evening ${seed}`).toEqual(ordered)
  }
  vi.useRealTimers()
})
