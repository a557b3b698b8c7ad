/*
 * Plays a till at Mesa 1 against tables kept in memory, and checks what is left on the counter and
 * on the table after saves, looks and payments that fail, cross or come late. Each stored table
 * has lines and a version, and a write must name the current version, so a test acts as another
 * till by assigning new lines and a higher version. The counter holds the sale, and the tables
 * object moves lines between it and the stored tables through read and write. The setup loads Mesa
 * 1 before a test begins, which gives the sale an account to compare later reads with.
 */
import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { randomId } from '@/core/numbers'
import { toast } from '@/ui/overlays/toast'
import { afterCharge } from '../checkout/afterCharge'
import { addToPosCart, type Cart, lineOf } from '../sale/cart'
import { maybePaid } from '../sale/correction'
import { createCounter, newSale, NO_PAYMENTS, soldTo } from '../sale/sale'
import { guestBookOf } from './guestBook'
import { releasesOf } from './releases'
import { Tables } from './Tables'
import { type TableTabs, tableTabsOf } from './tableTabs'

// Stays in place for the whole run, as no test here restores it.
vi.spyOn(console, 'warn').mockImplementation(() => undefined)

/**
 * The name doubles as the product id, so a repeated name raises the quantity instead of adding a
 * line: cartOf('pan', 'pan') is one line that reads "2 pan". A unit costs 1.
 */
const cartOf = (...names: string[]): Cart =>
  addToPosCart(
    [],
    names.map((name) => lineOf({ id: name, name, price_usdt: 1 })),
  )
/**
 * Keeps the order of the cart, so an expectation on its result also fixes the order of the lines,
 * unless the test sorts them first.
 */
const shown = (cart: Cart) => cart.map(({ quantity, name }) => `${quantity} ${name}`)

/** A till at Mesa 1 with these lines, whose next write can be made to fail. The other tables are empty. */
async function tillAt(...names: string[]) {
  // The tests and the tabs below share this one object, so it must be changed in place, as
  // Object.assign does. A fault is used up by one write, while isBroken and isSlow last until a
  // test resets them.
  const table = { lines: cartOf(...names), version: 2, fault: '', isBroken: false, isSlow: false }
  /** The sales that have taken lines off a table meanwhile. */
  const sales: string[] = []
  // Other tables come into being when they are first asked for, empty and at version 1, and are
  // kept so that a second visit finds what the first one saved.
  const others = new Map<string, typeof table>()
  const tableOf = (label: string) => {
    if (label === 'Mesa 1') return table
    const other = others.get(label) ?? {
      lines: [],
      version: 1,
      fault: '',
      isBroken: false,
      isSlow: false,
    }
    // Without this the next call would make another empty table, and a write would be lost
    // together with the object it changed.
    others.set(label, other)
    return other
  }
  const counter = createCounter(newSale('Mesa 1'))
  // A fresh id for each till keeps its pending releases apart from those of other tests. The page
  // that openNext opens gets this same object, and so shares what is still to be taken off.
  const releases = releasesOf(randomId())
  const tabs: TableTabs = {
    async read(label) {
      const { lines, version, isBroken, isSlow } = tableOf(label)
      // This promise has no end, so only a time limit on the caller's side lets a slow read go on.
      if (isSlow) await new Promise(() => undefined)
      if (isBroken) throw new HttpFailure('GET', '', 503)
      return { lines, version }
    },
    // Stores only if the caller knows the current version, and raises it by one: at version 2, a
    // write that names 2 makes it 3, and a second one that names 2 fails with 409.
    async write(label, lines, version) {
      const asked = tableOf(label)
      const { fault } = asked
      // Cleared before anything can throw, so even a write that is refused for its version uses up
      // the fault, and the next try meets a working network.
      asked.fault = ''
      if (version !== asked.version) throw new HttpFailure('PUT', '', 409)
      // Only 'never arrives' skips the storing. With 'loses its answer' the lines are stored and
      // the version rises, yet the caller gets the same error from the next line, so it has to
      // find out by reading which of the two happened.
      if (fault !== 'never arrives') Object.assign(asked, { lines, version: version + 1 })
      if (fault) throw new HttpFailure('PUT', '')
      return { lines, version: asked.version }
    },
    // Looks at neither the label nor the version, only for a sale that isn't the caller's own.
    // With 'order' in the list the answer is true, unless ownSales holds 'order' as well.
    wasCharged: async (_, { ownSales = [] }) => sales.some((id) => !ownSales.includes(id)),
  }
  // Null stands for a book in which nothing has been written. It lives as long as this till, and a
  // page from openNext reads and writes the same one.
  let book: ReturnType<Parameters<typeof guestBookOf>[0]['read']> = null
  const guests = guestBookOf({ read: () => book, write: (next) => void (book = next) })
  const tables = new Tables(counter, tabs, releases, guests)
  /** Opens the page of a colleague at the same till. */
  const openNext = async () => {
    const next = createCounter(newSale('Mesa 1'))
    // Shares the tabs, releases and guests but has its own counter, so whatever the next cashier
    // finds has come through those three and not from the first sale.
    await new Tables(next, tabs, releases, guests).start()
    return next
  }
  // Puts the table's lines on the counter as the account at version 2. Tests that change the
  // stored table afterwards therefore start from a till that is behind.
  await tables.load('Mesa 1')
  // Changes the cart but not the account, so the new line counts as unsaved until a save stores
  // it.
  const add = (name: string) =>
    counter.change(({ cart }) => ({ cart: addToPosCart(cart, cartOf(name)) }))
  return { table, sales, counter, tables, add, openNext }
}

test.each(['never arrives', 'loses its answer'])(
  'a save that %s doubles nothing',
  async (fault) => {
    // Either way the first save reports a failure, with one loaf stored at version 2 or two at
    // version 3. The second save has to tell these apart: adding its loaf again in the latter case
    // would make three.
    const { table, tables, add } = await tillAt('pan')
    add('pan')
    table.fault = fault
    expect(await tables.save()).toBe(false)
    expect(await tables.save()).toBe(true)
    expect(shown(table.lines)).toEqual(['2 pan'])
  },
)

test.each(['never arrives', 'loses its answer'])(
  'guests who pay after a save that %s owe nothing',
  async (fault) => {
    // The loaf may or may not have reached the table, but the sale must show it once, and the
    // payment must leave nothing behind in both cases.
    const { table, counter, tables, add } = await tillAt()
    add('pan')
    table.fault = fault
    await tables.save()
    await tables.bringUpToDate()
    expect(shown(counter.sale().cart)).toEqual(['1 pan'])
    await tables.release(counter.sale())
    expect(table.lines).toEqual([])
  },
)

test('two tills add to one table, and each saves with one press and no warning', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  // The spy may still hold calls from an earlier test, which would spoil the check that nothing
  // was said.
  const said = vi.spyOn(toast, 'error').mockClear()
  add('café')
  // The other till has made version 3 while this one still knows 2, so the save has to merge: its
  // coffee joins the juice, and the bread that both know stays single.
  Object.assign(table, { lines: cartOf('pan', 'jugo'), version: 3 })
  expect(await tables.save()).toBe(true)
  // Sorted because the order in which merged lines end up doesn't matter here. The next check is
  // stricter: the counter must show the table's lines in the table's own order.
  expect(shown(table.lines).toSorted()).toEqual(['1 café', '1 jugo', '1 pan'])
  expect(shown(counter.sale().cart)).toEqual(shown(table.lines))
  expect(said).not.toHaveBeenCalled()
  said.mockRestore()
})

test('lines of a save without an answer are there when the table is tapped', async () => {
  const { table, counter, tables, add } = await tillAt()
  add('pan')
  table.fault = 'loses its answer'
  await tables.save()
  // Empties the counter, so the loaf that the test finds can only have come from the stored table.
  counter.change(newSale('Mesa 1'))
  await tables.load('Mesa 1')
  expect(shown(counter.sale().cart)).toEqual(['1 pan'])
})

test.each(['never arrives', 'loses its answer'])(
  'paid lines stay away after a release that %s',
  async (fault) => {
    // Of two loaves and a coffee, one loaf and the coffee are paid. If the release never arrives,
    // the table still holds all three and the load must leave the paid ones out. If only the
    // answer was lost, one loaf is stored and must not be reduced again.
    const { table, counter, tables } = await tillAt('pan', 'pan', 'café')
    const paid = { ...counter.sale(), cart: cartOf('pan', 'café') }
    counter.change(newSale('Mesa 1'))
    table.fault = fault
    await tables.release(paid)
    await tables.load('Mesa 1')
    expect(shown(counter.sale().cart)).toEqual(['1 pan'])
  },
)

test('paid lines leave their table by themselves once the network is back', async () => {
  // Must come before the release, so that the timers of its later tries are the fake ones.
  vi.useFakeTimers()
  const { table, counter, tables } = await tillAt('pan')
  table.fault = 'never arrives'
  await tables.release(counter.sale())
  // The release has used up the first fault, so this one makes the first try after it fail, too.
  // The bread is still there after 6 seconds and gone after 12, which takes more than one further
  // try.
  table.fault = 'never arrives'
  await vi.advanceTimersByTimeAsync(6000)
  expect(shown(table.lines)).toEqual(['1 pan'])
  await vi.advanceTimersByTimeAsync(6000)
  expect(table.lines).toEqual([])
  vi.useRealTimers()
})

test.each(['save', 'bringUpToDate'] as const)(
  'what another till may have charged after a save without an answer stays, and is asked about: %s',
  async (press) => {
    const { table, counter, tables, add } = await tillAt()
    add('pan')
    table.fault = 'loses its answer'
    await tables.save()
    // The save was stored although its answer was lost, so an empty table one version later means
    // that somebody took the loaf off, perhaps by charging it. The till can't know, so it keeps
    // the line and asks.
    Object.assign(table, { lines: [], version: table.version + 1 })
    const said = vi.spyOn(toast, 'error').mockClear()
    // Nothing is saved or charged before somebody has looked.
    expect(await tables[press]()).toBe(false)
    expect(shown(counter.sale().cart)).toEqual(['1 pan'])
    expect(table.lines).toEqual([])
    expect(said.mock.calls).toEqual([
      [expect.stringContaining('cuenta de Mesa 1'), expect.anything()],
    ])
    said.mockRestore()
  },
)

test('a loaf whose save had no answer may belong to other guests, so the cashier is asked', async () => {
  const { table, tables, add } = await tillAt()
  add('pan')
  table.fault = 'never arrives'
  await tables.save()
  // The failed save would have made version 3 out of 2. At version 4 a single loaf may be that
  // save with another write after it, or a loaf of others, so the till doesn't decide by itself.
  Object.assign(table, { lines: cartOf('pan'), version: table.version + 2 })
  expect(await tables.save()).toBe(false)
})

test('a payment takes only lines off its table that got there', async () => {
  const { table, counter, tables, add } = await tillAt()
  add('pan')
  table.fault = 'never arrives'
  await tables.save()
  // A waiter has added a loaf.
  Object.assign(table, { lines: cartOf('pan', 'pan'), version: table.version + 1 })
  // Had the save arrived, version 3 would hold one loaf. It holds two, so version 3 is the
  // waiter's write and the paid loaf was never on the table. Taking one off would cut what others
  // owe.
  await tables.release(counter.sale())
  expect(shown(table.lines)).toEqual(['2 pan'])
})

test('guests can pay while the tables can’t be read, once the cashier has asked them', async () => {
  const { table, tables } = await tillAt('pan')
  const confirm = vi.fn(() => true)
  vi.stubGlobal('window', { confirm })
  // Every read fails with 503 from here on. A plain look just reports false, while a look for a
  // payment may go on without the table if the cashier, who says yes here, agrees.
  table.isBroken = true
  expect(await tables.bringUpToDate()).toBe(false)
  expect(confirm).not.toHaveBeenCalled()
  expect(await tables.bringUpToDate({ isPaying: true })).toBe(true)
  vi.unstubAllGlobals()
})

test('a table that was cleared without an answer is empty at the next look', async () => {
  const { table, counter, tables } = await tillAt('pan')
  counter.change(soldTo(ana))
  // The table is empty at version 3, but the till is told of a failure and still shows the sale.
  // The next load has to remove the customer along with the lines.
  table.fault = 'loses its answer'
  expect(await tables.save({ clearAfterSave: true })).toBe(false)
  await tables.load('Mesa 1')
  expect(counter.sale()).toMatchObject({ cart: [], selectedCustomer: null })
})

test('guests who pay at a table that could not be cleared owe nothing there', async () => {
  const { table, counter, tables } = await tillAt('pan')
  table.fault = 'never arrives'
  await tables.save({ clearAfterSave: true })
  // The failed clearing must not make the till believe that the bread is off the table, or this
  // payment would leave it there as a debt.
  await tables.release(counter.sale())
  expect(table.lines).toEqual([])
})

/** Taps a table whose account is slow to come, and does something else meanwhile. */
async function whileOnTheWay(press: (till: Awaited<ReturnType<typeof tillAt>>) => unknown) {
  const till = await tillAt('pan')
  till.add('café')
  // Not awaited, so that the press happens while the account of Mesa 2 is still on its way.
  const load = till.tables.load('Mesa 2')
  await press(till)
  await load
  const { table_label, cart } = till.counter.sale()
  return [table_label, ...shown(cart)]
}

test('lines that are being saved or paid at one table don’t move to another that loads slowly', async () => {
  // A press for the current table calls off the move: the label stays Mesa 1 and the unsaved
  // coffee stays with it. Otherwise lines in the middle of a save or payment would end up at Mesa
  // 2.
  expect(await whileOnTheWay(({ tables }) => tables.save())).toEqual(['Mesa 1', '1 pan', '1 café'])
  expect(await whileOnTheWay(({ tables }) => tables.bringUpToDate({ isPaying: true }))).toEqual([
    'Mesa 1',
    '1 pan',
    '1 café',
  ])
})

test('goods of an invoice that is being corrected never become a table’s debt', async () => {
  const { table, counter, tables } = await tillAt()
  counter.change({ ...newSale('Mesa 1'), cart: cartOf('pan'), correction: maybePaid(null) })
  expect(await tables.save()).toBe(false)
  // Tapping the table normally joins a separate sale to its account. With a correction on the
  // counter it must not, so the second save is refused like the first.
  await tables.load('Mesa 1')
  expect(await tables.save()).toBe(false)
  expect(table.lines).toEqual([])
})

test('a table that is slow to read doesn’t hold up its guests’ payment', async () => {
  vi.useFakeTimers()
  const { table, tables } = await tillAt('pan')
  const confirm = vi.fn(() => true)
  vi.stubGlobal('window', { confirm })
  table.isSlow = true
  // Awaited only after the clock has moved, because the read has no end and the look can finish
  // only by its time limit.
  const look = tables.bringUpToDate({ isPaying: true })
  await vi.advanceTimersByTimeAsync(10_000)
  expect(confirm).toHaveBeenCalled()
  expect(await look).toBe(true)
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('after a warning to look at the order, the press before it charges nothing and asks nothing', async () => {
  vi.useFakeTimers()
  const { table, counter, tables } = await tillAt('pan')
  const confirm = vi.fn(() => true)
  vi.stubGlobal('window', { confirm })
  table.isSlow = true
  const look = tables.bringUpToDate({ isPaying: true })
  // The warning comes after the press but before the time limit. Once the limit is reached, the
  // look has to give up with false instead of asking whether to charge without the table.
  counter.warn()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await look).toBe(false)
  expect(confirm).not.toHaveBeenCalled()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test('a table is cleared only of lines that the cashier has seen', async () => {
  const { table, counter, tables } = await tillAt('pan')
  Object.assign(table, { lines: cartOf('pan', 'café'), version: 3 })
  // A double tap on a slow network.
  void tables.load('Mesa 1')
  // The cashier saw only the bread, so the first press brings the coffee to the counter and clears
  // nothing. The second press clears, as both lines have been on view by then.
  expect(await tables.save({ clearAfterSave: true })).toBe(false)
  expect(shown(counter.sale().cart)).toEqual(['1 pan', '1 café'])
  expect(await tables.save({ clearAfterSave: true })).toBe(true)
  expect(table.lines).toEqual([])
})

test('lines that are added while a payment has no answer stay when the table is read again', async () => {
  const { table, counter, tables, add } = await tillAt()
  add('pan')
  table.fault = 'loses its answer'
  await tables.save()
  const paid = counter.sale()
  await tables.load('Mesa 1')
  add('pan')
  // Two loaves are in the cart, and one of them is paid. The other was added after the payment
  // began and isn't saved, so it must survive the release and the load that follow.
  counter.change((sale) => afterCharge(sale, paid, 'order'))
  await tables.release(paid)
  await tables.load('Mesa 1')
  expect(shown(counter.sale().cart)).toEqual(['1 pan'])
})

test('a payment without an answer isn’t charged again after others have cleared its table', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  add('café')
  const paid = counter.sale()
  Object.assign(table, { lines: [], version: 5 })
  await tables.load('Mesa 1')
  expect(shown(counter.sale().cart)).toEqual(['1 café'])
  // The paid sale had bread and coffee, but the load has already dropped the bread. The coffee
  // still has to go, even though only a part of what was paid is found in the cart.
  counter.change((sale) => afterCharge(sale, paid, 'order'))
  expect(counter.sale().cart).toEqual([])
})

test('a new invoice at a table leaves what its guests owe', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change(newSale('Mesa 1'))
  add('pan')
  // The new sale isn't part of the table's account, so its loaf isn't the one that the table owes,
  // although both look the same.
  await tables.release(counter.sale())
  expect(shown(table.lines)).toEqual(['1 pan'])
})

test('a separate invoice joins what a table owes only when somebody taps the table', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change(newSale('Mesa 1'))
  add('café')
  expect(await tables.save()).toBe(false)
  expect([shown(table.lines), shown(counter.sale().cart)]).toEqual([['1 pan'], ['1 café']])
  // The tap is what makes the invoice part of the account. Only then does the same save that was
  // refused before store the coffee next to the bread.
  await tables.load('Mesa 1')
  expect(await tables.save()).toBe(true)
  expect(shown(table.lines)).toEqual(['1 café', '1 pan'])
})

test.each([
  ['never arrives', ['pan', 'café'], ['1 café']],
  ['loses its answer', ['café'], ['1 café']],
  // The bread may be the next guests'.
  ['loses its answer', ['pan', 'café'], ['1 pan', '1 café']],
])(
  'a release that %s is made up for later, on a table that now holds %j',
  async (fault, lines, left) => {
    const { table, counter, tables } = await tillAt('pan')
    table.fault = fault
    await tables.release(counter.sale())
    // The first and the last case hold the same lines, and only the version differs. A release
    // that never arrived leaves version 2, so the new lines make 3 and the bread is still the paid
    // one. One that was stored made 3, so they make 4, and the bread may be new.
    Object.assign(table, { lines: cartOf(...lines), version: table.version + 1 })
    await tables.start()
    expect(shown(table.lines)).toEqual(left)
  },
)

test('when another device charges an account, the amounts typed for it go, too', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change({ ...soldTo(ana), payments: { ...NO_PAYMENTS, cash_usdt: '5' } })
  Object.assign(table, { lines: [], version: 3 })
  // The next guests' coffee, added before this device knows of the payment.
  add('café')
  // The first press finds that the bread was charged elsewhere, removes it with the customer and
  // the typed amount, and saves nothing, so that the cashier can look. The coffee remains and is
  // saved by the second press.
  expect(await tables.save()).toBe(false)
  expect(shown(counter.sale().cart)).toEqual(['1 café'])
  expect(counter.sale()).toMatchObject({ payments: NO_PAYMENTS, selectedCustomer: null })
  expect(await tables.save()).toBe(true)
})

test('the cashier is told when lines charged elsewhere leave the counter', async () => {
  const say = vi.spyOn(toast, 'error')
  const { table, counter, tables, add } = await tillAt('pan')
  add('café')
  await tables.load('Mesa 1')
  // A load that finds the table unchanged is no reason for a message, even with unsaved coffee on
  // the counter. Only the bread that disappears afterwards is.
  expect(say).not.toHaveBeenCalled()
  Object.assign(table, { lines: [], version: 3 })
  await tables.start()
  expect(shown(counter.sale().cart)).toEqual(['1 café'])
  expect(say).toHaveBeenCalledWith(expect.stringContaining('Revisa la cuenta'), expect.anything())
})

test('a payment for the whole table includes what a waiter has added', async () => {
  const { table, counter, tables } = await tillAt('pan', 'jugo')
  Object.assign(table, { lines: cartOf('pan', 'jugo', 'café'), version: 3 })
  const afterLook = async (...names: string[]) => {
    counter.change({ cart: cartOf(...names) })
    await tables.bringUpToDate()
    return shown(counter.sale().cart)
  }
  // A cart with one of the two known lines is one guest's part and stays as it is. A cart with
  // both is the whole bill, so the coffee joins it, even though an earlier look has been made
  // since the waiter added it.
  expect(await afterLook('pan')).toEqual(['1 pan'])
  expect(await afterLook('pan', 'jugo')).toEqual(['1 pan', '1 jugo', '1 café'])
})

test('what one guest has paid leaves the table, even while a waiter keeps writing there', async () => {
  const { table, counter, tables } = await tillAt('pan', 'jugo')
  counter.change({ cart: cartOf('pan') })
  Object.assign(table, { lines: cartOf('pan', 'jugo', 'café', 'malta'), version: 4 })
  await tables.bringUpToDate()
  // The release must work on what the table holds now, at version 4, and take off just the bread.
  // Writing back the two lines known from version 2 would lose the waiter's coffee and malt drink.
  await tables.release(counter.sale())
  expect(shown(table.lines)).toEqual(['1 jugo', '1 café', '1 malta'])
})

test.each([
  ['guests also pay', true, ['2 café'], []],
  ['a walk-in doesn’t pay, nor take off the table,', false, ['1 café'], ['1 café']],
])(
  '%s what a waiter saves while the till rings up an order at a free table',
  async (_, isTheirs, cart, left) => {
    const { table, counter, tables, add } = await tillAt()
    add('café')
    Object.assign(table, { lines: cartOf('café'), version: 3 })
    // The answer decides whose order this is. With yes, the two coffees become one bill and the
    // release empties the table. With no, the till charges its own coffee and the waiter's stays
    // owed.
    vi.stubGlobal('window', { confirm: () => isTheirs })
    expect(await tables.bringUpToDate()).toBe(true)
    vi.unstubAllGlobals()
    expect(shown(counter.sale().cart)).toEqual(cart)
    await tables.release(counter.sale())
    expect(shown(table.lines)).toEqual(left)
  },
)

test.each(['before', 'while'])(
  'what is rung up %s a till that opens reads its table takes in no dishes of the guests there',
  async (when) => {
    const { table, counter, tables, add } = await tillAt()
    Object.assign(table, { lines: cartOf('jugo'), version: 3 })
    if (when === 'before') add('café')
    // Not awaited yet, so that in the second case the coffee is added while the table is being
    // read. The juice must stay off the counter in both cases, as it belongs to the guests there.
    const start = tables.start()
    if (when === 'while') add('café')
    await start
    expect(shown(counter.sale().cart)).toEqual(['1 café'])
  },
)

test.each([
  ['is as it was', 2, ['pan'], []],
  ['was charged by a colleague', 3, [], []],
  ['was cleared for other guests', 4, ['café'], ['1 café']],
])(
  'an invoice that was set aside keeps its lines when its table %s',
  async (_, version, names, left) => {
    const { table, counter, tables } = await tillAt('pan')
    const invoice = counter.sale()
    Object.assign(table, { lines: cartOf(...names), version })
    counter.change(invoice)
    // The invoice keeps its loaf whatever the table holds by now. Paying it takes the loaf off at
    // version 2, finds nothing to take at 3, and must leave the next guests' coffee alone at 4.
    await tables.rejoin()
    await tables.bringUpToDate()
    expect(shown(counter.sale().cart)).toEqual(['1 pan'])
    // The table has other guests by now, who must not owe what may be paid.
    if (version > 2) expect(await tables.save()).toBe(false)
    await tables.release(counter.sale())
    expect(shown(table.lines)).toEqual(left)
  },
)

test('an invoice that is paid while it is still on its way back to its table leaves no debt', async () => {
  const { table, counter, tables } = await tillAt('pan')
  const { account, ...invoice } = counter.sale()
  counter.change(invoice)
  // Not awaited: the look and the payment have to cope with a return to the table that is still
  // under way.
  void tables.rejoin()
  await tables.bringUpToDate()
  await tables.release(counter.sale())
  expect(table.lines).toEqual([])
})

test('two devices that each charge one of two loaves leave none owing', async () => {
  const { table, counter, tables } = await tillAt('pan', 'pan')
  Object.assign(table, { lines: cartOf('pan'), version: 3 })
  // The other till has taken its loaf, which leaves one at version 3. That one is this till's, so
  // the release must not mistake the other's work for its own and stop.
  await tables.release({ ...counter.sale(), cart: cartOf('pan') })
  expect(table.lines).toEqual([])
})

/**
 * Tests further up may use these values inside their callbacks, which run after the whole module.
 * A table given to test.each is read at once, so one that names them has to stand below.
 */
const ana = { id: 'ana', full_name: 'Ana', discount_percentage: 10 }
const luis = { id: 'luis', full_name: 'Luis' }
const delivery = { address: 'Calle 1', link: '', fee: 3 }

/** Goes from table to table, and tells which customer is named at each. */
const guestsOn = ({ tables, counter }: Awaited<ReturnType<typeof tillAt>>) =>
  async function visit(...numbers: number[]) {
    const met: string[] = []
    for (const number of numbers) {
      await tables.load(`Mesa ${number}`)
      const { selectedCustomer, delivery: way } = counter.sale()
      // A table where nobody is named gives an empty string, and a customer with a delivery gives
      // "Ana, Calle 1".
      met.push([selectedCustomer?.full_name, way?.address].filter(Boolean).join(', '))
    }
    return met
  }

test('a customer who is named at a table stays there, with the delivery', async () => {
  const till = await tillAt('pan')
  const visit = guestsOn(till)
  const { counter } = till
  counter.change({ ...soldTo(ana), delivery })
  expect(await visit(5, 1)).toEqual(['', 'Ana, Calle 1'])
  await visit(5)
  counter.change(soldTo(luis))
  expect(await visit(1, 5)).toEqual(['Ana, Calle 1', 'Luis'])
  // Luis was chosen before anything was added, so he moves to a table where nobody was named.
  expect(await visit(3, 5, 1)).toEqual(['Luis', 'Luis', 'Ana, Calle 1'])

  // A separate invoice is on the counter for a moment.
  counter.change({ ...newSale('Mesa 1'), ...soldTo(luis) })
  expect(await visit(1)).toEqual(['Ana, Calle 1'])
})

test('a delivery that is set at an empty table charges neither the next table nor the next day', async () => {
  const till = await tillAt('pan')
  const visit = guestsOn(till)
  till.counter.change(soldTo(luis))
  await visit(2)
  till.counter.change({ ...soldTo(ana), delivery })
  // Luis belongs to a table with an order, and Ana to one without. Both are found again on the
  // same day, but a day later only Luis is.
  expect(await visit(1, 2, 1)).toEqual(['Luis', 'Ana, Calle 1', 'Luis'])
  const tomorrow = Date.now() + 86_400_000
  const clock = vi.spyOn(Date, 'now').mockReturnValue(tomorrow)
  // Guests who have ordered are still named there the next day.
  expect(await visit(2, 1)).toEqual(['', 'Luis'])
  clock.mockRestore()
})

test.each<[string, string[], boolean, string]>([
  ['has added to twice', ['pan', 'café'], false, 'Ana'],
  ['has charged', [], true, ''],
  ['has charged, and served others at,', ['café'], true, ''],
  ['has charged, and serves the same and more at,', ['pan', 'café'], true, ''],
])('an account that another till %s: %j is for "%s"', async (_, names, areNew, expected) => {
  const till = await tillAt('pan')
  // The foreign sale is what decides. The first and the last case both hold bread and coffee at
  // version 4, and only the sale tells that the account was paid in between and belongs to others.
  if (areNew) till.sales.push('another till’s')
  const visit = guestsOn(till)
  till.counter.change(soldTo(ana))
  await visit(2)
  Object.assign(till.table, { lines: cartOf(...names), version: 4 })
  expect(await visit(1)).toEqual([expected])
})

test.each([
  ['has charged a part of', 3, 'ana'],
  // The next guests have coffee, too.
  ['has charged, and served others at,', 4, undefined],
])(
  'the sale of a table that another till %s (version %i) is for %s',
  async (_, version, expected) => {
    const { table, counter, tables } = await tillAt('pan', 'café')
    counter.change(soldTo(ana))
    // One write, from 2 to 3, can only have taken the bread off, so the coffee is still Ana's.
    // With two writes the table may have been emptied and filled again, so her name is dropped.
    Object.assign(table, { lines: cartOf('café'), version })
    await tables.start()
    expect(counter.sale().selectedCustomer?.id).toBe(expected)
  },
)

test.each([
  ['has ordered', ['pan'], { selectedCustomer: ana, delivery }],
  ['was named, and ordered nothing,', [], { selectedCustomer: null, delivery: null }],
])(
  'a customer who %s at the first table: the next cashier finds %j',
  async (_, names, expected) => {
    // Customers without a table are rung up at the first one, too, so a name there lasts for the
    // next cashier only if the table has lines.
    const { counter, openNext } = await tillAt(...names)
    counter.change({ ...soldTo(ana), delivery })
    expect((await openNext()).sale()).toMatchObject(expected)
  },
)

test('a customer whom a colleague has named is still there when the first cashier comes back', async () => {
  const { counter, tables, openNext } = await tillAt('pan')
  const next = await openNext()
  next.change(soldTo(ana))
  // The sale on the first cashier's counter was taken over.
  counter.change(newSale('Mesa 1'))
  // The name was set on another counter, so it can reach this one only through the guest book that
  // both share.
  await tables.start()
  expect(counter.sale().selectedCustomer).toEqual(ana)
})

test('a sale of noon is found in the evening of a busy day, by a device whose clock is slow', async () => {
  const evening = Date.parse('2026-12-28T22:00:00Z')
  const saleAgo = (minutes: number, table_number: string, table_version: number) => ({
    id: String(minutes),
    created_at: new Date(evening - minutes * 60_000).toISOString(),
    table_number,
    payment_method: { meta: { table_version } },
  })
  const others = Array.from({ length: 600 }, (_, minutes) => saleAgo(minutes, 'Mesa 2', 9))
  // The sale of Mesa 1 comes after 600 others, so it is missed by a search that stops before the
  // last page.
  const orders = [...others, saleAgo(610, 'Mesa 1', 7)]
  const get = vi.spyOn(http, 'get').mockImplementation(async (_, { params = {} } = {}) => {
    const { limit, offset, from = '' } = params as { limit: number; offset: number; from?: string }
    // Times in this format sort as text in the order of time. The total counts all that match and
    // not just the page, so the caller can tell when to ask for more.
    const found = orders.filter(({ created_at }) => created_at >= from)
    return { rows: found.slice(offset, offset + limit), total: found.length }
  })
  const slow = evening - 3 * 3_600_000
  const clock = vi.spyOn(Date, 'now').mockReturnValue(slow)
  const { wasCharged } = tableTabsOf('1', () => undefined)
  // On the device's own clock the account was read 630 minutes ago, which is 20 minutes before a
  // sale that is 610 minutes old. The sale carries version 7, so it counts for an account read at
  // 7 and not for one read at 8.
  const since = (version: number) => ({ lines: [], version, readAt: slow - 630 * 60_000 })
  expect(await wasCharged('Mesa 1', since(7))).toBe(true)
  expect(await wasCharged('Mesa 1', since(8))).toBe(false)
  get.mockRestore()
  clock.mockRestore()
})

test('where a back end keeps no options, a till puts back those that it knows', async () => {
  const coffee = (id: string) =>
    lineOf({ id: 'café', name: 'Café', price_usdt: 1 }, { modifiers: [{ id, name: id }] })
  const lines = [coffee('sin azúcar'), coffee('con leche'), ...cartOf('pan')]
  // Answers as such a back end would, without options and with the price as text. The two coffees
  // share an id, so the id alone can't tell which options belong to which line.
  const cart_items = lines.map(({ modifiers: _, ...line }) => ({ ...line, price_usdt: '1.00' }))
  const get = vi.spyOn(http, 'get').mockResolvedValue({ cart_items, version: 2 })
  const { read } = tableTabsOf('1', () => undefined)
  const optionsIn = (account: { lines: Cart }) =>
    account.lines.map(({ modifiers }) => modifiers.map(({ name }) => name))
  expect(optionsIn(await read('Mesa 1', { lines, version: 2 }))).toEqual([
    ['sin azúcar'],
    ['con leche'],
    [],
  ])
  // Without a known account there is nothing to put back, so the lines simply have no options.
  expect(optionsIn(await read('Mesa 1'))).toEqual([[], [], []])
  get.mockRestore()
})

test('a customer whose lines were all removed doesn’t move to the next table', async () => {
  const till = await tillAt('pan')
  till.counter.change(soldTo(ana))
  till.counter.change({ cart: [] })
  // Ana was named for an account that had lines, unlike a customer who is chosen before anything
  // is ordered and may move along to the next table.
  await till.tables.save()
  expect(await guestsOn(till)(2)).toEqual([''])
})

test('guests who order the same as those before them don’t pay in their name', async () => {
  const { table, sales, counter, tables } = await tillAt('pan')
  counter.change(soldTo(ana))
  sales.push('another till’s')
  // The lines are the same bread as before, so only the version and the foreign sale show that
  // these are other guests.
  Object.assign(table, { version: 4 })
  await tables.bringUpToDate()
  expect(counter.sale().selectedCustomer).toBeNull()
})

test('an order that is dropped at an empty table leaves nobody there', async () => {
  const till = await tillAt()
  const visit = guestsOn(till)
  till.counter.change({ ...soldTo(ana), delivery })
  till.add('pan')
  // The bread was never saved, so leaving drops it, and the customer and delivery that came with
  // it must be neither at Mesa 2 nor back at Mesa 1.
  expect(await visit(2, 1)).toEqual(['', ''])
})

test('"Nueva facturación" removes a customer who was chosen at an empty table', async () => {
  const till = await tillAt()
  till.counter.change(soldTo(ana))
  till.counter.change(newSale('Mesa 1'))
  expect(await guestsOn(till)(1)).toEqual([''])
})

test.each(['Mesa 1', 'Mesa 2'])(
  'an invoice that takes the counter while %s is read stays as it is',
  async (label) => {
    const { counter, tables } = await tillAt('pan')
    const reading = tables.load(label)
    // The sale that asked for the table has left the counter, so the answer must be thrown away,
    // whether it is for the same table or for another.
    counter.change({ ...newSale('Mesa 1'), cart: cartOf('malta') })
    await reading
    expect(shown(counter.sale().cart)).toEqual(['1 malta'])
  },
)

test('a payment that is found late takes nothing off the next guests’ account', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  const paid = counter.sale()
  counter.change(newSale('Mesa 1'))
  await tables.load('Mesa 1')
  await tables.save({ clearAfterSave: true })
  add('pan')
  await tables.save()
  // The new loaf looks just like the paid one but belongs to an account that began after the
  // clearing. Comparing lines by product alone would take it off the counter here and off the
  // table below.
  counter.change((sale) => afterCharge(sale, paid, 'order'))
  expect(shown(counter.sale().cart)).toEqual(['1 pan'])
  await tables.release(paid)
  expect(shown(table.lines)).toEqual(['1 pan'])
})

test('a payment that is found late removes its customer and delivery', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change({ ...soldTo(ana), delivery })
  const paid = counter.sale()
  counter.change(newSale('Mesa 1'))
  await tables.load('Mesa 1')
  add('café')
  counter.change((sale) => afterCharge(sale, paid, 'order'))
  expect(counter.sale().delivery).toBeNull()
  await tables.load('Mesa 2')
  await tables.release(paid)
  // Bread and coffee are on the table again after the payment, and the lines alone would fit the
  // paid account. Its customer and delivery must stay away all the same.
  Object.assign(table, { lines: cartOf('pan', 'café'), version: table.version + 1 })
  await tables.load('Mesa 1')
  expect(counter.sale()).toMatchObject({ customerName: '', delivery: null })
})

test('two guests pay for a loaf each at two tills', async () => {
  const { table, counter, tables } = await tillAt('pan', 'pan')
  counter.change({ cart: cartOf('pan') })
  Object.assign(table, { lines: cartOf('pan'), version: 3 })
  // One loaf is left at version 3, and one is on the counter. The missing one is what the other
  // guest paid, so this guest's must not be dropped as charged elsewhere.
  await tables.bringUpToDate()
  expect(shown(counter.sale().cart)).toEqual(['1 pan'])
})

test('the cashier is told when two tills have charged the same dish at once', async () => {
  const told = vi.spyOn(toast, 'error').mockClear()
  const { table, counter, tables } = await tillAt('pan', 'café', 'jugo')
  counter.change({ cart: cartOf('pan', 'café') })
  Object.assign(table, { lines: cartOf('pan', 'jugo'), version: 3 })
  // The bread can be taken off, but the coffee is gone already, which means that both tills have
  // charged it. The message names just that dish, and comes once.
  await tables.release(counter.sale())
  expect(shown(table.lines)).toEqual(['1 jugo'])
  expect(told).toHaveBeenCalledExactlyOnceWith(
    expect.stringMatching(/Mesa 1: 1 café\. Revisa que no/),
    expect.anything(),
  )
})

test('a dish whose save never arrived stays, though another till has written the same', async () => {
  const { table, counter, tables, add } = await tillAt()
  add('pan')
  table.fault = 'never arrives'
  await tables.save()
  // The lost save would have made version 3 with bread alone. Version 3 also has coffee, so the
  // bread there is another till's, and the unsaved loaf on the counter adds up to two.
  Object.assign(table, { lines: cartOf('pan', 'café'), version: table.version + 1 })
  await tables.load('Mesa 1')
  expect(shown(counter.sale().cart)).toEqual(['2 pan', '1 café'])
})

test('a customer named for the rest of a bill stays, whatever a waiter adds to it', async () => {
  const till = await tillAt('pan', 'café')
  const { counter, tables, table, sales } = till
  const visit = guestsOn(till)
  counter.change({ cart: cartOf('pan') })
  const paid = counter.sale()
  Object.assign(table, { lines: cartOf('pan', 'café', 'jugo'), version: 3 })
  counter.change((sale) => afterCharge(sale, paid, 'order'))
  // The same id as the one passed to afterCharge, so this is the till's own sale. Were it taken
  // for another till's, the bill would seem to have gone to new guests and Ana's name would be
  // dropped.
  sales.push('order')
  await tables.release(paid)
  counter.change(soldTo(ana))
  expect(await visit(2, 1)).toEqual(['', 'Ana'])
})

test('a customer named for the rest of a bill stays, even if the paid part leaves late', async () => {
  const till = await tillAt('pan', 'café')
  const { counter, tables, table } = till
  const visit = guestsOn(till)
  const { account } = counter.sale()
  counter.change({
    ...newSale('Mesa 1'),
    account: { ...account, lines: cartOf('café') },
    cart: cartOf('café'),
  })
  // The paid bread may thus still be on the table when Ana is named for the coffee. Its later
  // disappearance is this till's own doing and must not count as a change of guests.
  table.fault = 'never arrives'
  await tables.release({ saleKey: 's', table_label: 'Mesa 1', account, cart: cartOf('pan') })
  counter.change(soldTo(ana))
  expect(await visit(2, 1)).toEqual(['', 'Ana'])
})
