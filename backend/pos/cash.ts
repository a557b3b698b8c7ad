/*
 * Runs a store's cash sessions: opening, closing, listing, and a PDF report. A session stores its
 * times and opening balance, while its totals are worked out from the orders of its shift whenever
 * they are asked for. The close, list, detail and PDF routes share that one calculation, so their
 * figures agree. Sessions sit newest first in the shared world, and a store can't open a second
 * one while the first is open.
 */
import { randomUUID } from 'node:crypto'
import type { Request } from 'express'
import { jsPDF } from 'jspdf'
import { formatAmount, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import type { CashClosing, CashSession, CashSessionDetail } from '@/store/money/cashRecords'
import { PAYMENT_METHODS } from '@/store/money/paymentMethods'
import { hasCashOpenClose } from '@/store/people/staffRights'
import type { Family } from '../server/backend.ts'
import { cents, sumOf } from '../server/money.ts'
import { pageOf } from '../server/pages.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { storeMomentOf } from '../server/storeDays.ts'
import { ofStore } from '../server/stores.ts'
import type { World } from '../server/world.ts'
import { collectedIn } from '../store/orderPayment.ts'
import { bolivarsOf, commissionOn, ordersInShift, toListed, totalOf } from '../store/sales.ts'
import type { StoredOrder } from '../store/storedOrder.ts'
import { DAYS_OF_TRADE, shiftOf } from '../store/tradeSeed.ts'

export interface StoredCashSession extends CashSession {
  store_id: WireId
}

export interface CashState {
  /** Newest first. */
  cashSessions: StoredCashSession[]
}

/**
 * Merges the sessions into the World type, so that world.cashSessions type-checks.
 */
declare module '../server/world.ts' {
  interface World extends CashState {}
}

/** One session for each day of trade. Today's is still open. */
export const cashState = (): CashState => ({
  cashSessions: Array.from({ length: DAYS_OF_TRADE + 1 }, (_, daysAgo) => {
    // Index 0 is today, which is why the length is DAYS_OF_TRADE + 1 and why the list comes out
    // newest first.
    const { from, to } = shiftOf(daysAgo)
    return {
      id: `espiga-cash-${daysAgo}`,
      store_id: STORES.espiga.id,
      status: daysAgo === 0 ? 'open' : 'closed',
      opened_at: new Date(from).toISOString(),
      closed_at: daysAgo === 0 ? null : new Date(to).toISOString(),
      opening_balance: { usdt: 20, bs: 2500, fires: 0, tron: 0 },
    }
  }),
})

const sessionsOf = ({ cashSessions }: World, storeId: WireId) => ofStore(cashSessions, storeId)

export const openSessionOf = (world: World, storeId: WireId) =>
  sessionsOf(world, storeId).find(({ status }) => status === 'open')

/**
 * An open session has no closing time, so the upper bound passed on is null or undefined.
 */
const ordersIn = (world: World, { store_id, opened_at, closed_at }: StoredCashSession) =>
  ordersInShift(world, store_id, { from: opened_at, to: closed_at })

/**
 * The money that sales left in the drawer and on the accounts, by way of paying. Below 0, more was
 * given back than came in.
 */
export const breakdownOf = (
  sales: StoredOrder[],
  returned: StoredOrder[] = [],
  parts: ReturnType<typeof ordersInShift>['parts'] = [],
) =>
  Object.fromEntries(
    PAYMENT_METHODS.flatMap(({ id }) => {
      const collected = (orders: StoredOrder[]) =>
        sumOf(orders, (order) => toNumber(collectedIn(order)[id]))
      // Parts carry a sign of their own: with sales of 50, returns of 20 and a part of 5 whose
      // sign is -1, the sum is 25.
      const inParts = sumOf(parts, ({ paid, sign }) => sign * paid[id])
      // Rounded before the comparison with 0; otherwise a remainder such as that of 0.1 + 0.2 -
      // 0.3 would list a way of paying that moved nothing.
      const sum = cents(collected(sales) - collected(returned) + inParts)
      // flatMap removes one level of nesting: the empty list drops the entry, the double one
      // leaves the pair that Object.fromEntries expects.
      return sum === 0 ? [] : [[id, sum]]
    }),
  )

/**
 * Returns a copy of the session with its totals and never writes them to the stored one. Money is
 * net of returns, but the counts of orders and items cover the sales alone: 100 sold and 10
 * returned shows 90, with no ticket deducted. Parts enter the breakdown, not the total.
 */
function closingOf(world: World, session: StoredCashSession): Required<CashClosing> {
  const { sales, returned, parts } = ordersIn(world, session)
  const total = cents(totalOf(sales) - totalOf(returned))
  return {
    session: {
      ...session,
      closing_totals: { usdt: total },
      payment_breakdown: breakdownOf(sales, returned, parts),
    },
    summary: {
      order_count: sales.length,
      items_sold: sales.flatMap(({ items }) => items).reduce((sum, one) => sum + one.quantity, 0),
      total_sales_usdt: total,
      total_sales_bsv: cents(bolivarsOf(sales) - bolivarsOf(returned)),
      commission_usdt: cents(commissionOn(sales) - commissionOn(returned)),
    },
  }
}

function reportOf(storeName: string, { session, summary }: Required<CashClosing>): Buffer {
  // A session that is still open has no closing time, and shows a dash.
  const moment = (at?: string | null) => (at ? storeMomentOf(at) : '-')
  const pdf = new jsPDF()
  pdf.setFontSize(18).text(`Cierre de lote - ${storeName}`, 20, 24)
  const lines = [
    `Apertura: ${moment(session.opened_at)}`,
    `Cierre: ${moment(session.closed_at)}`,
    `Ventas: ${formatUsd(summary.total_sales_usdt)}`,
    `Tickets: ${summary.order_count}`,
    `Comisión: ${formatUsd(summary.commission_usdt)}`,
    '',
    ...PAYMENT_METHODS.map(
      ({ id, label }) => `${label}: ${formatAmount(session.payment_breakdown?.[id])}`,
    ),
  ]
  // jsPDF prints an array as one line per entry, downwards from the given height.
  pdf.setFontSize(11).text(lines, 20, 38, { lineHeightFactor: 1.6 })
  return Buffer.from(pdf.output('arraybuffer'))
}

export const cash: Family = {
  state: cashState,
  routes(router, backend) {
    const { world } = backend
    // Checks the staff member before looking anything up. The search stays within the store of the
    // URL, so a session of another store gives a 404.
    const askedSession = (req: Request<{ id: string; sessionId: string }>) => {
      backend.staffOf(req, req.params.id)
      return (
        sessionsOf(world, req.params.id).find(({ id }) => id === req.params.sessionId) ??
        refuse(404, 'Cierre no encontrado')
      )
    }

    router.get('/store/:id/cash/status', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Null instead of undefined, because JSON would drop the key altogether.
      res.json({ session: openSessionOf(world, req.params.id) ?? null })
    })

    router.post('/store/:id/cash/open', (req, res) => {
      backend.staffOf(req, req.params.id, hasCashOpenClose)
      if (openSessionOf(world, req.params.id)) return refuse(409, 'La caja ya está abierta')
      // The id is taken from the store's record, not from the URL's text. With no closed_at, the
      // shift has no end yet.
      const session: StoredCashSession = {
        id: randomUUID(),
        store_id: backend.storeOf(req.params.id).id,
        status: 'open',
        opened_at: new Date().toISOString(),
        opening_balance: req.body.opening_balance,
      }
      // Put in front to keep the list newest first, which paging relies on.
      world.cashSessions.unshift(session)
      res.json({ session })
    })

    router.post('/store/:id/cash/close', (req, res) => {
      backend.staffOf(req, req.params.id, hasCashOpenClose)
      const session = openSessionOf(world, req.params.id) ?? refuse(409, 'La caja ya está cerrada')
      session.status = 'closed'
      // Set before the totals are worked out, since they cover the orders up to this time.
      session.closed_at = new Date().toISOString()
      res.json(closingOf(world, session))
    })

    router.get('/store/:id/cash/sessions', (req, res) => {
      backend.staffOf(req, req.params.id)
      // Cut to the page first, so that totals are worked out just for the sessions shown.
      const page = pageOf(sessionsOf(world, req.params.id), req.query)
      res.json({ sessions: page.map((session) => closingOf(world, session).session) })
    })

    router.get('/store/:id/cash/sessions/:sessionId', (req, res) => {
      const session = askedSession(req)
      const orders = ordersIn(world, session).orders.map((order) => toListed(world, order))
      res.json({ ...closingOf(world, session), orders } satisfies CashSessionDetail)
    })

    router.get('/store/:id/cash/sessions/:sessionId/pdf', (req, res) => {
      // The lookup also does the staff check, so it has to stay ahead of the response.
      const closing = closingOf(world, askedSession(req))
      res.type('pdf').send(reportOf(backend.storeOf(req.params.id).name, closing))
    })
  },
}
