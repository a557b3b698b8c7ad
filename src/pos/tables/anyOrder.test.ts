import { AsyncLocalStorage } from 'node:async_hooks'
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { openOperation } from '@/core/writes/openOperation'
import type { PosOrderRequest } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import type { Charge } from '../checkout/charge'
import { useCheckout } from '../checkout/useCheckout'
import { addToPosCart, type Cart, lineOf, without } from '../sale/cart'
import { NO_PAYMENTS, totalOf } from '../sale/sale'
import { useDrafts } from '../sale/useDrafts'
import type { TableAccount } from './account'
import { openCounter } from './counterOf'
import { releasesOf } from './releases'
import { hasUnsavedLines } from './Tables'
import type { TableTabs } from './tableTabs'

/** One cashier's visit to a till, until its page is loaded anew. */
interface Page {
  device: Map<string, string>
  cashier: string
  left: AbortController
  duties: (() => Promise<unknown>)[]
  answers: boolean[]
  timers: { ring: () => void; after: number }[]
}

/** Two tills share this process, but neither their storage nor who is signed in. */
const here = new AsyncLocalStorage<Page>()
const page = () => here.getStore()!

/** What the evening that is played answers. */
let backend: TableTabs & { order: (order: PosOrderRequest, id: string) => Promise<{ id: string }> }

vi.mock(import('react'), async (original) => ({
  ...(await original()),
  useSyncExternalStore: <T>(_watch: unknown, read: () => T) => read(),
}))
vi.mock('@/core/session/session', () => ({ useAuth: () => ({ user: { id: page().cashier } }) }))
vi.mock(import('@/core/session/storedSession'), async (original) => ({
  ...(await original()),
  tabUserId: () => page().cashier,
  storedUserId: () => page().cashier,
  draftKey: (name) => `${page().cashier}:${name}`,
}))
vi.mock('@/core/session/handover', () => ({
  beforeHandover: (duty: () => Promise<unknown>) => page().duties.push(duty),
}))
vi.mock('@/store/money/useRates', () => ({ useKnownRates: () => ({ bs: 40, fires: 100 }) }))
vi.mock('../checkout/useTodaysPrices', () => ({ useTodaysPrices: () => ({ settle: () => null }) }))
vi.mock(import('./tableTabs'), async (original) => ({
  ...(await original()),
  tableTabsOf: () => backend,
}))
vi.mock(import('@/store/orders/orderCreation'), async (original) => ({
  ...(await original()),
  createOrder: (order, id) => backend.order(order as PosOrderRequest, id) as never,
}))

const LABELS = ['Mesa 1', 'Mesa 2']
const shown = (cart: Cart) => cart.map(({ quantity, name }) => `${quantity} ${name}`).toSorted()
const settled = () => new Promise((go) => void setImmediate(go))
const lost = () => Promise.reject(new HttpFailure('', ''))

/** The same numbers for the same seed, so that a failure can be looked at. */
function diceOf(seed: number) {
  let state = seed
  return (sides: number) => {
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7f_ff_ff_ff
    return (state >> 12) % sides
  }
}

/**
 * Two tills with two cashiers each press whatever there is, on a bad network and beside a waiter, and
 * at last have everybody pay. The dice also say when each call arrives, and when its answer does.
 */
async function evening(seed: number) {
  const dice = diceOf(seed)
  const store = { id: seed, slug: `${seed}`, store_type: 'restaurante' } as unknown as Store
  store.settings = { tables_count: LABELS.length } as Store['settings']
  const story: string[] = []
  let isNetBad = true

  let ordered: Cart = []
  const orders = new Map<string, { lines: Cart; isPaid: boolean }>()
  const paid = () =>
    [...orders.values()].reduce<Cart>(
      (sum, { lines, isPaid }) => (isPaid ? addToPosCart(sum, lines) : sum),
      [],
    )
  /** No two dishes are the same, since nobody can tell a coffee from the next guest's. */
  const newDish = () => {
    const name = `plato ${ordered.length + 1}`
    const product = { id: name, name, price_usdt: 1, accepts_fires: true }
    const dish = [lineOf(product, { quantity: 1 + dice(2) })]
    ordered = [...ordered, ...dish]
    return dish
  }

  const onTheirWay: (() => void)[] = []
  const turn = () => new Promise<void>((go) => void onTheirWay.push(go))
  const isLost = () => isNetBad && dice(6) === 0
  async function call<T>(name: string, work: () => T): Promise<T> {
    const { cashier, left } = page()
    await turn()
    const answer = isLost() ? lost() : (async () => work())()
    answer.then(
      () => story.push(`  ${cashier}: ${name}`),
      () => story.push(`  ${cashier}: ${name}, in vain`),
    )
    await turn()
    if (left.signal.aborted) await new Promise(() => undefined)
    return isLost() ? lost() : answer
  }

  const accounts = new Map<string, TableAccount>()
  const accountOf = (label: string) => accounts.get(label) ?? { lines: [], version: 1 }
  const write = (label: string, lines: Cart, version: number | null) => {
    if ((version ?? 1) !== accountOf(label).version) throw new HttpFailure('', '', 409)
    accounts.set(label, { lines, version: (version ?? 1) + 1 })
    return accountOf(label)
  }
  backend = {
    read: (label) => call(`reads ${label}`, () => accountOf(label)),
    write: (label, lines, version) =>
      call(`writes ${label}: ${shown(lines).join()}`, () => write(label, lines, version)),
    order({ items, payment_method }, id) {
      const lines = items.map(({ product_id, quantity }) =>
        lineOf({ id: product_id, name: String(product_id), price_usdt: 1 }, { quantity }),
      )
      const order = call(`charges ${shown(lines).join()}`, () => {
        if (!orders.has(id)) orders.set(id, { lines, isPaid: payment_method.source === 'pos' })
        return { id }
      })
      const { signal } = page().left
      const isGone = new Promise((go) => signal.addEventListener('abort', go))
      return Promise.race([order, isGone.then(lost)])
    },
  }

  vi.stubGlobal('window', {
    confirm(text: string) {
      const isYes = dice(3) > 0
      page().answers.push(isYes)
      story.push(`  ${page().cashier} says ${isYes ? 'yes' : 'no'}: ${text}`)
      return isYes
    },
  })

  function openPage(device: Page['device'], cashier: string) {
    const left = new AbortController()
    const visit: Page = { device, cashier, left, duties: [], answers: [], timers: [] }
    return here.run(visit, () => {
      const { counter, tables } = openCounter(store)
      void tables.start()
      /** What the screen offers just now. */
      const screen = () => {
        let drafts!: ReturnType<typeof useDrafts>
        let checkout!: ReturnType<typeof useCheckout>
        const Screen = () => {
          drafts = useDrafts(store, counter, tables)
          checkout = useCheckout({
            store,
            counter,
            tables,
            onBoxClosed: () => undefined,
            onSold({ id }, sold) {
              // By QR, its customer pays once the code is on the screen.
              orders.get(id)!.isPaid = true
              drafts.dropSold(sold)
              void tables.release(sold)
            },
          })
          return null
        }
        renderToString(createElement(Screen))
        return { drafts, checkout }
      }
      return { visit, counter, tables, screen, isBusy: false, payingAt: '' }
    })
  }
  type Till = ReturnType<typeof openPage>
  const tills = [
    ['ana', 'luis'],
    ['eva', 'raúl'],
  ].map((cashiers) => ({ cashiers, now: openPage(new Map(), cashiers[0]!) }))
  const reload = (till: (typeof tills)[number], cashier = till.now.visit.cashier) => {
    till.now.visit.left.abort()
    till.now = openPage(till.now.visit.device, cashier)
    story.push(`${cashier} loads the page`)
  }

  const openSale = () => openOperation<Charge>(`sale:${seed}`)?.input
  /** Whoever is told to look at a table does so from then on. */
  const told = new Set<string>()
  vi.spyOn(toast, 'error').mockImplementation((text) => {
    const [label] = /Revisa (la cuenta de|que)/.test(text) ? /Mesa \d/.exec(text)! : []
    if (label) told.add(label)
    story.push(`  ${page().cashier} reads: ${text}`)
    return ''
  })
  const lookAgain = (till: Till) => {
    const { counter } = till
    const { cart, account, saleKey, table_label } = counter.sale()
    if (openSale()?.saleKey === saleKey) return
    // What was taken out for one guest's payment is still owed by the others.
    const all = addToPosCart(cart, without(account.lines, cart))
    const gone =
      told.has(table_label) && !isPaidElsewhere(table_label, till)
        ? without(all, without(ordered, paid()))
        : []
    counter.change({ cart: without(all, gone) })
  }

  /** Guests whose payment is on its way, or has no answer, pay nobody else. */
  const isPaidElsewhere = (label: string, till: Till) =>
    tills.some(({ now, cashiers }) => {
      const releases = () => releasesOf(store.id).all()
      const owes = () => releases().some((release) => release.label === label)
      if (now !== till && (now.payingAt === label || here.run(now.visit, owes))) return true
      const isOpen = () => openSale()?.table_label === label
      return cashiers.some(
        (cashier) => cashier !== till.visit.cashier && here.run({ ...now.visit, cashier }, isOpen),
      )
    })

  const ring = ({ counter }: Till) => {
    const dish = newDish()
    counter.change(({ cart }) => ({ cart: addToPosCart(cart, dish) }))
  }
  const goTo =
    (label: string) =>
    async ({ counter, tables }: Till) => {
      const sale = counter.sale()
      if (openSale()?.saleKey === sale.saleKey || tables.isOnTheWayTo(label)) return
      const isLeaving = label !== sale.table_label && hasUnsavedLines(sale)
      if (!isLeaving || (await tables.save())) void tables.load(label)
    }
  const pay = async (till: Till) => {
    const { counter, screen } = till
    const { table_label } = counter.sale()
    if (isPaidElsewhere(table_label, till)) return
    till.payingAt = table_label
    const isByQr = dice(4) === 0
    const cash_usdt = isByQr ? '' : String(totalOf(counter.sale()))
    counter.change({ payments: { ...NO_PAYMENTS, cash_usdt } })
    const { checkoutPos, startQrSale } = screen().checkout
    await (isByQr ? startQrSale() : checkoutPos())
    till.payingAt = ''
  }
  /** One of the guests goes first. */
  const payForOne = async (till: Till) => {
    const { account, cart } = till.counter.sale()
    const line = account.lines[0]
    if (line) till.counter.change({ cart: without(cart, [{ ...line, quantity: 1 }]) })
    await pay(till)
  }
  const confirmAgain = async ({ screen }: Till) => {
    const { open, settle } = screen().checkout
    if (open) await settle()
  }
  const setAside = ({ screen }: Till) => screen().drafts.saveDraftAndReset()
  const newInvoice = ({ counter, screen }: Till) => {
    if (!hasUnsavedLines(counter.sale())) screen().drafts.resetSale()
  }
  const recover = ({ counter, screen }: Till) => {
    const { drafts, restore } = screen().drafts
    const isFree = counter.sale().cart.length === 0 || !hasUnsavedLines(counter.sale())
    if (drafts.length > 0 && isFree) restore(drafts[dice(drafts.length)]!)
  }
  const waiterAdds = () => {
    const label = LABELS[dice(2)]!
    const { lines, version } = accountOf(label)
    write(label, [...lines, ...newDish()], version)
  }
  const secondsPass = async ({ visit }: Till) => {
    for (const timer of visit.timers.splice(0).toSorted((a, b) => a.after - b.after)) {
      timer.ring()
      await settled()
    }
  }
  /** Whoever says yes to all signs out, and leaves nothing of their own on the device. */
  const handOver = async ({ visit }: Till) => {
    const patience = new Promise((pass) => void setTimeout(pass, 5000))
    await Promise.race([Promise.allSettled(visit.duties.map((duty) => duty())), patience])
    if (visit.left.signal.aborted) return
    const till = tills.find(({ now }) => now.visit === visit)!
    const next = till.cashiers.find((cashier) => cashier !== visit.cashier)
    reload(till, next)
    if (visit.answers.includes(false)) return
    for (const key of visit.device.keys())
      if (key.startsWith(`${visit.cashier}:`)) visit.device.delete(key)
  }

  const press = async (till: Till, work: (till: Till) => unknown) => {
    lookAgain(till)
    till.isBusy = true
    await work(till)
    till.isBusy = false
  }
  const goTo1 = goTo('Mesa 1')
  const goTo2 = goTo('Mesa 2')
  const often = Object.entries({ ring, pay, goTo1, goTo2 })
  const seldom = Object.entries({
    setAside,
    recover,
    newInvoice,
    payForOne,
    confirmAgain,
    waiterAdds,
    secondsPass,
    handOver,
    reload: () => undefined,
  })
  for (let count = 0; count < 100; count++) {
    const till = tills[dice(2)]!
    const some = dice(2) === 0 ? often : seldom
    const [name, work] = some[dice(some.length)]!
    if (onTheirWay.length > 0 && dice(3) > 0) onTheirWay.splice(dice(onTheirWay.length), 1)[0]!()
    else if (name === 'reload') reload(till)
    else if (name === 'secondsPass') void here.run(till.now.visit, () => secondsPass(till.now))
    else if (!till.now.isBusy) {
      story.push(`${till.now.visit.cashier}: ${name}`)
      void here.run(till.now.visit, () => press(till.now, work))
    }
    await settled()
  }

  isNetBad = false
  const finish = async (till: Till, ...works: ((till: Till) => unknown)[]) => {
    for (const work of works) {
      void here.run(till.visit, () => press(till, work))
      do {
        onTheirWay.shift()?.()
        await settled()
      } while (onTheirWay.length > 0)
    }
  }
  for (const till of tills) {
    for (const cashier of till.cashiers) {
      reload(till, cashier)
      await finish(till.now, secondsPass, confirmAgain)
    }
  }
  for (const till of tills) {
    for (const cashier of till.cashiers) {
      reload(till, cashier)
      await finish(till.now, pay, pay)
    }
    const aside = here.run(till.now.visit, () => till.now.screen().drafts.drafts)
    await finish(till.now, ...aside.flatMap(() => [recover, pay, pay]))
  }
  for (const label of LABELS) await finish(tills[0]!.now, goTo(label), pay, pay)
  return { ordered: shown(ordered), paid: shown(paid()), story: story.join('\n') }
}

test('whatever is ordered at the tables is paid once, in any order of presses', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  const storage = {
    getItem: (key: string) => page().device.get(key) ?? null,
    setItem: (key: string, text: string) => void page().device.set(key, text),
    removeItem: (key: string) => void page().device.delete(key),
  }
  const keys = {
    ownKeys: () => [...page().device.keys()],
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
  }
  vi.stubGlobal('localStorage', new Proxy(storage, keys))
  vi.stubGlobal('sessionStorage', localStorage)
  vi.stubGlobal('setTimeout', (ring: () => void, after = 0) => page().timers.push({ ring, after }))
  for (let seed = 1; seed <= 200; seed++) {
    const { ordered, paid, story } = await evening(seed)
    expect(paid, `evening ${seed}:\n${story}\n`).toEqual(ordered)
  }
  vi.unstubAllGlobals()
})
