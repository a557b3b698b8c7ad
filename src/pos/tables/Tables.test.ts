import { expect, test, vi } from 'vitest'
import { HttpFailure } from '@/core/net/failures'
import { randomId } from '@/core/numbers'
import { toast } from '@/ui/overlays/toast'
import { addToPosCart, type Cart, lineOf } from '../sale/cart'
import { createCounter, newSale, NO_PAYMENTS, soldTo } from '../sale/sale'
import { releasesOf } from './releases'
import { Tables } from './Tables'
import type { TableTabs } from './tableTabs'

vi.spyOn(console, 'warn').mockImplementation(() => undefined)

const cartOf = (...names: string[]): Cart =>
  addToPosCart(
    [],
    names.map((name) => lineOf({ id: name, name, price_usdt: 1 })),
  )
const shown = (cart: Cart) => cart.map(({ quantity, name }) => `${quantity} ${name}`)

/** A till at a table with these lines, whose next write can be made to go wrong. */
async function tillAt(...names: string[]) {
  const table = { lines: cartOf(...names), version: 2, fault: '' }
  const counter = createCounter('Mesa 1')
  const releases = releasesOf(randomId())
  const tabs: TableTabs = {
    read: async () => ({ lines: table.lines, version: table.version }),
    async write(_, lines, version) {
      const { fault } = table
      table.fault = ''
      if (version !== table.version) throw new HttpFailure('PUT', '', 409)
      if (fault !== 'never arrives') Object.assign(table, { lines, version: version + 1 })
      if (fault) throw new HttpFailure('PUT', '')
      return { lines, version: table.version }
    },
  }
  const tables = new Tables(counter, tabs, releases)
  await tables.load('Mesa 1')
  const add = (name: string) =>
    counter.change(({ cart }) => ({ cart: addToPosCart(cart, cartOf(name)) }))
  return { table, counter, tables, add }
}

test.each(['never arrives', 'loses its answer'])(
  'a save that %s doubles nothing',
  async (fault) => {
    const { table, tables, add } = await tillAt('pan')
    add('pan')
    table.fault = fault
    expect(await tables.save()).toBe(false)
    expect(await tables.save()).toBe(true)
    expect(shown(table.lines)).toEqual(['2 pan'])
  },
)

test.each(['never arrives', 'loses its answer'])(
  'paid lines stay away after a release that %s',
  async (fault) => {
    const { table, counter, tables } = await tillAt('pan', 'pan', 'café')
    const paid = { ...counter.sale(), cart: cartOf('pan', 'café') }
    counter.change(newSale('Mesa 1'))
    table.fault = fault
    await tables.release(paid)
    await tables.load('Mesa 1')
    expect(shown(counter.sale().cart)).toEqual(['1 pan'])
  },
)

test('a new invoice at a table leaves what its guests owe', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change(newSale('Mesa 1'))
  add('pan')
  await tables.release(counter.sale())
  expect(shown(table.lines)).toEqual(['1 pan'])
})

test.each([
  ['never arrives', 1, ['pan', 'café'], ['1 café']],
  ['loses its answer', 1, ['café'], ['1 café']],
  // By then it may be the next guests' bread.
  ['loses its answer', 60, ['pan', 'café'], ['1 pan', '1 café']],
])(
  'a release that %s is made up for %i minutes later, on a table that now holds %j',
  async (fault, minutes, lines, left) => {
    const { table, counter, tables } = await tillAt('pan')
    table.fault = fault
    await tables.release(counter.sale())
    Object.assign(table, { lines: cartOf(...lines), version: table.version + 1 })
    const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + minutes * 60_000)
    await tables.start()
    clock.mockRestore()
    expect(shown(table.lines)).toEqual(left)
  },
)

test('an account that another device charges takes what was typed for it along', async () => {
  const { table, counter, tables, add } = await tillAt('pan')
  counter.change({ payments: { ...NO_PAYMENTS, cash_usdt: '5' } })
  Object.assign(table, { lines: [], version: 3 })
  // The next guests', rung up before this device knows.
  add('café')
  expect(await tables.save()).toBe(false)
  expect(shown(counter.sale().cart)).toEqual(['1 café'])
  expect(counter.sale().payments).toEqual(NO_PAYMENTS)
  expect(await tables.save()).toBe(true)
})

test('lines that another device has charged never leave the counter without a word', async () => {
  const say = vi.spyOn(toast, 'error')
  const { table, counter, tables, add } = await tillAt('pan')
  add('café')
  await tables.load('Mesa 1')
  expect(say).not.toHaveBeenCalled()
  Object.assign(table, { lines: [], version: 3 })
  await tables.start()
  expect(shown(counter.sale().cart)).toEqual(['1 café'])
  expect(say).toHaveBeenCalledWith(expect.stringContaining('Revisa la cuenta'))
})

test('two devices that each charge one of two loaves leave none owing', async () => {
  const { table, counter, tables } = await tillAt('pan', 'pan')
  Object.assign(table, { lines: cartOf('pan'), version: 3 })
  await tables.release({ ...counter.sale(), cart: cartOf('pan') })
  expect(table.lines).toEqual([])
})

test('a table keeps its customer while another is served, but not for its next guests', async () => {
  const { table, counter, tables } = await tillAt('pan')
  const served = async (label: string) => {
    await tables.load(label)
    return counter.sale().customerName
  }
  counter.change(soldTo({ id: 'ana', full_name: 'Ana', discount_percentage: 10 }))
  expect([await served('Mesa 2'), await served('Mesa 1')]).toEqual(['', 'Ana'])
  await tables.load('Mesa 2')
  table.version++
  expect(await served('Mesa 1')).toBe('')
})
