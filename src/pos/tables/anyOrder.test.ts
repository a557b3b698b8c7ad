/*
 * Plays 200 random evenings at two tables and checks that every dish ordered is paid exactly once.
 * Each step of an evening either lets a waiting call move on or makes one till do something, and
 * dice drawn from the seed decide which. Both tills share one simulated back end, while
 * AsyncLocalStorage tells the mocks whose storage, user and timers apply. Calls wait in one list
 * until the loop releases them, so a press can't be awaited by the loop that has to feed it. At
 * the end the network is good, leftovers are settled before anybody pays, and the two lists are
 * compared.
 */
import { AsyncLocalStorage } from 'node:async_hooks'
import { createElement } from 'react'
import { renderToString } from 'react-dom/server'
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { openOperation } from '@/core/writes/openOperation'
import type { PosOrderRequest } from '@/store/orders/orderRecords'
import type { Store } from '@/store/records'
import { currentToasts, toast } from '@/ui/overlays/toast'
import { keptCharge } from '../checkout/charge'
import { useCheckout } from '../checkout/useCheckout'
import type { TableAccount } from '../sale/account'
import { addToPosCart, type Cart, lineOf, shared, without } from '../sale/cart'
import { NO_PAYMENTS, totalOf } from '../sale/sale'
import { takeOverTill, useDrafts } from '../sale/useDrafts'
import { openCounter } from '../screen/counterOf'
import { releasesOf } from './releases'
import { hasUnsavedLines } from './Tables'
import type { TableTabs } from './tableTabs'

const TABLES = ['Mesa 1', 'Mesa 2']
/** The cashiers of each till. */
const CASHIERS = [
  ['ana', 'luis'],
  ['eva', 'raúl'],
]

type Device = Record<string, string>
/**
 * The methods sit on a prototype and the stored texts are own properties of each device, so
 * copying a device with Object.assign takes the data alone.
 */
const storage = {
  getItem(this: Device, key: string) {
    return this[key] ?? null
  },
  setItem(this: Device, key: string, text: string) {
    this[key] = text
  },
  removeItem(this: Device, key: string) {
    delete this[key]
  },
}

/** A till's page, until it is loaded again. */
interface Page extends ReturnType<typeof openCounter> {
  device: Device
  cashier: string
  /**
   * Aborted when the page is loaded again. Calls of the old page look at it to know that nobody is
   * waiting for them any more.
   */
  left: AbortController
  /** What runs before somebody else takes the till. */
  duties: (() => Promise<unknown>)[]
  /**
   * Callbacks given to the stubbed setTimeout. They run when secondsPass takes them out, whatever
   * delay was asked for.
   */
  timers: (() => void)[]
  isBusy: boolean
  payingAt?: string
}

/** All tills run in this process, but each has its own storage and its own user. */
const here = new AsyncLocalStorage<Page>()
/**
 * Works only inside here.run. The context survives every await, so code of an old page still finds
 * its own page after a reload.
 */
const page = () => here.getStore()!

/** The back end of the evening that is being played. */
let backend: TableTabs & { order: (order: PosOrderRequest, id: string) => Promise<{ id: string }> }

vi.mock(import('react'), async (original) => ({
  ...(await original()),
  // Reads the value once, without subscribing, and spares the server rendering a server snapshot.
  // That is enough because each use of the screen renders it anew.
  useSyncExternalStore: <T>(_watch: unknown, read: () => T) => read(),
}))
vi.mock('@/core/session/session', () => ({ useAuth: () => ({ user: { id: page().cashier } }) }))
vi.mock(import('@/core/session/storedSession'), async (original) => {
  const session = await original()
  return {
    ...session,
    tabUserId: () => page().cashier,
    storedUserId: () => page().cashier,
    draftKey: (name) => session.draftKey(name, page().cashier),
  }
})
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

/**
 * Sorted, because tills pay in any order and only the dishes and their quantities have to match.
 */
const shown = (cart: Cart) => cart.map(({ quantity, name }) => `${quantity} ${name}`).toSorted()
/**
 * setImmediate fires after the pending promise callbacks, so all code has run on until it waits
 * for a call or a timer.
 */
const settled = () => new Promise((go) => void setImmediate(go))
const lost = () => Promise.reject(new HttpFailure('', ''))

/** Random numbers that are the same for the same seed, so that a failure can be repeated. */
function diceOf(seed: number) {
  let state = seed
  return (sides: number) => {
    // Math.imul keeps the low 32 bits exact where a plain product would lose them, and the mask
    // keeps the state from going negative. Seed 1 gives 1103527590.
    state = (Math.imul(state, 1_103_515_245) + 12_345) & 0x7f_ff_ff_ff
    // The low bits of such a generator repeat quickly, so they are dropped. 1103527590 >> 12 is
    // 269415, which makes 3 with six sides.
    return (state >> 12) % sides
  }
}

/**
 * Two tills with two cashiers each press anything, on a bad network and beside a waiter, and at
 * last everybody pays. The dice also decide when each call arrives, and when its answer does.
 */
async function evening(seed: number) {
  const dice = diceOf(seed)
  const oneOf = <T>(all: readonly T[]) => all[dice(all.length)]!
  const store = { id: seed, slug: `${seed}`, store_type: 'restaurante' } as unknown as Store
  store.settings = { tables_count: TABLES.length } as Store['settings']
  const story: string[] = []
  const tell = (text: string) => void story.push(`  ${page().cashier} ${text}`)

  let ordered: Cart = []
  /** Every dish is different, because nobody can tell a coffee from the next guest's. */
  const newDish = () => {
    // Each call adds one line to the list, so its length gives a new name. The id is the same
    // text, because the back end rebuilds the name from product_id.
    const name = `plato ${ordered.length + 1}`
    const product = { id: name, name, price_usdt: 1, accepts_fires: true }
    const dish = [lineOf(product, { quantity: 1 + dice(2) })]
    ordered = [...ordered, ...dish]
    return dish
  }
  const orders = new Map<
    string,
    { lines: Cart; isPaid: boolean; table?: string; version?: number }
  >()
  // Merges the lines of all paid orders, so a dish paid in two parts counts as one line, and one
  // charged twice shows up as too many.
  const paid = () => {
    const lines = [...orders.values()].flatMap((order) => (order.isPaid ? order.lines : []))
    return addToPosCart([], lines)
  }

  let isNetBad = true
  const isLost = () => isNetBad && dice(6) === 0
  const onTheirWay: (() => void)[] = []
  const turn = () => new Promise<void>((go) => void onTheirWay.push(go))
  // Waits twice: once until the request arrives, once until its answer does. On the bad network 25
  // of 36 calls succeed at both, and 5 of 36 do their work without the till hearing of it.
  async function call<T>(name: string, work: () => T): Promise<T> {
    const { left } = page()
    await turn()
    // A request lost here never runs its work. The async wrapper turns a thrown 409 into a
    // rejection, and the handlers below keep that from counting as unhandled while the answer
    // waits for its turn.
    const answer = isLost() ? lost() : (async () => work())()
    answer.then(
      () => tell(name),
      () => tell(`${name}, in vain`),
    )
    await turn()
    // The work is done, but the page that asked is gone: its code stops here for good.
    if (left.signal.aborted) await new Promise(() => undefined)
    return isLost() ? lost() : answer
  }

  const accounts = new Map<string, TableAccount>()
  const accountOf = (label: string) => accounts.get(label) ?? { lines: [], version: 1 }
  const write = (label: string, lines: Cart, version: number | null) => {
    // If two tills have read version 1, the first write makes it 2 and the second, still naming 1,
    // is refused. A null version counts as 1, like a table without an account.
    if ((version ?? 1) !== accountOf(label).version) throw new HttpFailure('', '', 409)
    accounts.set(label, { lines, version: (version ?? 1) + 1 })
    return accountOf(label)
  }
  backend = {
    read: (label) => call(`reads ${label}`, () => accountOf(label)),
    write: (label, lines, version) =>
      call(`writes ${label}: ${shown(lines).join()}`, () => write(label, lines, version)),
    // Looks for another till's sale charged at this version of the account or a later one. Without
    // an answer it assumes that there was one.
    wasCharged: (label, { version, ownSales = [] }) =>
      call(`asks who charged ${label}`, () =>
        [...orders].some(
          ([id, sale]) =>
            !ownSales.includes(id) && sale.table === label && sale.version! >= version!,
        ),
      ).catch(() => true),
    order({ items, payment_method, table_number: table }, id) {
      const lines = items.map(({ product_id, quantity }) =>
        lineOf({ id: product_id, name: String(product_id), price_usdt: 1 }, { quantity }),
      )
      const order = call(`charges ${shown(lines).join()}`, () => {
        const isPaid = payment_method.source === 'pos'
        const version = payment_method.meta?.table_version
        // A repeated request with the same id changes nothing and gets the same answer, so a retry
        // after a lost answer isn't a second payment.
        if (!orders.has(id)) orders.set(id, { lines, isPaid, table, version })
        return { id }
      })
      // A reloaded page gets no answers to the calls of the old one.
      const { signal } = page().left
      // Left to itself, the call would stay pending after a reload. The race makes it fail as soon
      // as the page is aborted.
      const isGone = new Promise((go) => signal.addEventListener('abort', go))
      return Promise.race([order, isGone.then(lost)])
    },
  }

  vi.stubGlobal('window', {
    alert: tell,
    // The question is recognised by its wording, so a new text in Tables.ts has to be copied here.
    // Other questions get a yes two times in three.
    confirm(text: string) {
      // The cashiers never charge what may be paid already.
      const isYes = !text.includes('¿Cobrar lo que ves?') && dice(3) > 0
      tell(`says ${isYes ? 'yes' : 'no'}: ${text}`)
      return isYes
    },
  })

  const openPage = (cashier: string, device: Device): Page => {
    const left = new AbortController()
    const blank = { cashier, device, left, duties: [], timers: [], isBusy: false }
    const opened = blank as unknown as Page
    // The page has to be current before its counter is opened, because the mocked storage and user
    // are looked up through it.
    return here.run(opened, () => {
      Object.assign(opened, openCounter(store))
      takeOverTill(store)
      void opened.tables.start()
      return opened
    })
  }
  const tills = CASHIERS.map(([first]) => openPage(first!, Object.create(storage) as Device))
  const reload = (till: number, cashier = tills[till]!.cashier) => {
    const { left, device } = tills[till]!
    left.abort()
    // The new page gets a copy of the storage: what still runs of the old one changes nothing.
    tills[till] = openPage(cashier, Object.assign(Object.create(storage) as Device, device))
    story.push(`${cashier} loads the page`)
  }
  /** What the screen offers at this moment. */
  const screen = () => {
    // Hooks run only inside a component, so one is rendered for their results. These are a
    // snapshot: take a new one after the sale changes.
    const { counter, tables } = page()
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

  const openSale = () => openOperation(`sale:${seed}`, keptCharge)?.input
  const mayBePaid = () => openSale()?.saleKey === page().counter.sale().saleKey
  /** Guests whose payment is on its way, or has no answer, don't pay at another till. */
  const isPaidElsewhere = (label: string) =>
    tills.some((till, index) => {
      const owes = () =>
        releasesOf(store.id)
          .all()
          .some((release) => release.label === label)
      // The other till counts as paying from the press on, and for as long as it still has paid
      // lines to take off the table.
      if (till !== page() && (till.payingAt === label || here.run(till, owes))) return true
      return CASHIERS[index]!.some((cashier) => {
        const isOpen = () => openSale()?.table_label === label
        // Same device, other cashier: this reads the open sale as that person would find it, also
        // for the colleague at this till.
        return cashier !== page().cashier && here.run({ ...till, cashier }, isOpen)
      })
    })
  /**
   * Puts back what was left out of one guest's payment. From then on, a cashier who was told to
   * look at a table takes out what is paid.
   */
  const told = new Set<string>()
  const lookAgain = () => {
    const { cart, account, table_label } = page().counter.sale()
    if (mayBePaid()) return
    // With 2 of a dish on the account and 1 in the cart, the missing 1 is added again.
    const all = addToPosCart(cart, without(account.lines, cart))
    const isToldNow = told.has(table_label) && !isPaidElsewhere(table_label)
    page().counter.change({ cart: isToldNow ? shared(all, without(ordered, paid())) : all })
  }
  vi.spyOn(toast, 'error').mockImplementation((text) => {
    // Only texts that ask to check a certain table count. The general "Revisa la cuenta." names
    // none and doesn't match.
    const [label] = /Revisa (la cuenta de|que)/.test(text) ? /Mesa \d/.exec(text)! : []
    if (label) told.add(label)
    tell(`reads: ${text}`)
    return ''
  })
  const ring = () => {
    const dish = newDish()
    page().counter.change(({ cart }) => ({ cart: addToPosCart(cart, dish) }))
  }
  const goTo = async (label: string) => {
    const { counter, tables } = page()
    if (mayBePaid() || tables.isOnTheWayTo(label)) return
    const isLeaving = label !== counter.sale().table_label && hasUnsavedLines(counter.sale())
    // A failed save keeps the cashier at the table. The load isn't awaited, so further presses can
    // come while it is under way.
    if (!isLeaving || (await tables.save())) void tables.load(label)
  }
  const pay = async () => {
    const { counter } = page()
    const { table_label } = counter.sale()
    if (isPaidElsewhere(table_label)) return
    page().payingAt = table_label
    const isByQr = dice(4) === 0
    const cash_usdt = isByQr ? '' : String(totalOf(counter.sale()))
    counter.change({ payments: { ...NO_PAYMENTS, cash_usdt } })
    const { checkoutPos, startQrSale } = screen().checkout
    await (isByQr ? startQrSale() : checkoutPos())
    page().payingAt = undefined
  }
  /** One of the guests pays and leaves first. */
  const payForOne = async () => {
    const { counter } = page()
    const { account, cart } = counter.sale()
    const line = account.lines[0]
    // Leaves one piece of the first line out of the cart. It stays on the account, and lookAgain
    // puts it back before the next press.
    if (line) counter.change({ cart: without(cart, [{ ...line, quantity: 1 }]) })
    await pay()
  }
  const confirmAgain = async () => {
    const { open, settle } = screen().checkout
    if (open) await settle()
  }
  const setAside = () => screen().drafts.saveDraftAndReset()
  const newInvoice = () => {
    if (!hasUnsavedLines(page().counter.sale())) screen().drafts.resetSale()
  }
  const clearAndUndo = async () => {
    if (hasUnsavedLines(page().counter.sale())) return
    screen().drafts.resetSale()
    const offer = currentToasts().findLast(({ text }) => text === 'Orden vaciada')!
    await turn()
    if (currentToasts().includes(offer)) offer.action!.onClick()
  }
  const recover = () => {
    const { drafts, restore } = screen().drafts
    if (drafts.length > 0) restore(oneOf(drafts))
  }
  const waiterAdds = () => {
    const label = oneOf(TABLES)
    const { lines, version } = accountOf(label)
    // Written straight to the back end with the current version, so it is neither lost nor
    // refused.
    write(label, [...lines, ...newDish()], version)
  }
  const secondsPass = async () => {
    // The list is emptied first, so timers that these callbacks set wait for the next time.
    for (const timer of page().timers.splice(0)) {
      timer()
      await settled()
    }
  }
  const handOver = async () => {
    const { cashier, left, duties } = page()
    const done = Promise.allSettled(duties.map((duty) => duty()))
    // setTimeout is stubbed here too: if the duties hang, the handover goes on only once
    // secondsPass runs.
    await Promise.race([done, new Promise((pass) => void setTimeout(pass))])
    if (left.signal.aborted) return
    const till = tills.indexOf(page())
    reload(
      till,
      CASHIERS[till]!.find((one) => one !== cashier),
    )
  }

  const press = (till: number, work: () => unknown) =>
    here.run(tills[till]!, async () => {
      lookAgain()
      page().isBusy = true
      await work()
      page().isBusy = false
    })
  const goTo1 = () => goTo('Mesa 1')
  const goTo2 = () => goTo('Mesa 2')
  const often = { ring, pay, goTo1, goTo2 }
  const seldom = {
    setAside,
    recover,
    newInvoice,
    clearAndUndo,
    payForOne,
    confirmAgain,
    waiterAdds,
    secondsPass,
    handOver,
    reload,
  }
  for (let count = 0; count < 100; count++) {
    const till = dice(2)
    // Half of the picks come from each group, so each frequent action has a chance of 1 in 8 and
    // each rare one of 1 in 20.
    const [name, work] = oneOf(Object.entries(dice(2) === 0 ? often : seldom))
    // Any waiting call may go next, so later ones overtake earlier ones.
    if (onTheirWay.length > 0 && dice(3) > 0) onTheirWay.splice(dice(onTheirWay.length), 1)[0]!()
    else if (work === reload) reload(till)
    else if (work === secondsPass) void here.run(tills[till]!, secondsPass)
    else if (!tills[till]!.isBusy) {
      story.push(`${tills[till]!.cashier}: ${name}`)
      void press(till, work as () => unknown)
    }
    await settled()
  }

  isNetBad = false
  const finish = async (till: number, ...works: (() => unknown)[]) => {
    for (const work of works) {
      // Not awaited, because the press may be waiting for calls that only the loop below releases.
      void press(till, work)
      do {
        onTheirWay.shift()?.()
        await settled()
      } while (onTheirWay.length > 0)
    }
  }
  const everybody = CASHIERS.flatMap((cashiers, till) =>
    cashiers.map((one) => [till, one] as const),
  )
  // Everybody's open payments and releases come first: while one is pending, pay refuses that
  // table to the others.
  for (const [till, cashier] of everybody) {
    reload(till, cashier)
    await finish(till, secondsPass, confirmAgain)
  }
  for (const [till, cashier] of everybody) {
    reload(till, cashier)
    // Twice, because a press may end without a charge when the account has changed or a question
    // is answered with no.
    await finish(till, pay, pay)
    const { drafts } = here.run(tills[till]!, screen).drafts
    await finish(till, ...drafts.flatMap(() => [recover, pay, pay]))
  }
  // Collects what is left on the accounts, such as dishes that a waiter added.
  await finish(0, goTo1, pay, pay, goTo2, pay, pay)
  return { ordered: shown(ordered), paid: shown(paid()), story: story.join('\n') }
}

test('whatever is ordered at the tables is paid once, in any order of presses', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  for (const area of ['localStorage', 'sessionStorage']) {
    // A getter, so each access finds the storage of the page that is running at that moment.
    Object.defineProperty(globalThis, area, { configurable: true, get: () => page().device })
  }
  vi.stubGlobal('setTimeout', (ring: () => void) => page().timers.push(ring))
  for (let seed = 1; seed <= 200; seed++) {
    const { ordered, paid, story } = await evening(seed)
    // A failure shows the seed and every step, so that the same evening can be played alone.
    expect(paid, `evening ${seed}:\n${story}\n`).toEqual(ordered)
  }
  vi.unstubAllGlobals()
})
