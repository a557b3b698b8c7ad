/*
 * Lays out the order desk and connects its parts. The active orders are read once here and shared
 * by the figures, the notice about an ended order and the open list. The history's filters are
 * held here too, so that pressing a figure or the notice can set them and scroll to the rows. Both
 * order lists open their dialogs on one pile, which is drawn once at the end.
 */
import { useQuery } from '@tanstack/react-query'
import { useRef } from 'react'
import { useSearchParams } from 'react-router'
import { rangeOf } from '@/core/dates/dayRange'
import { useDialogPile } from '@/core/screens/dialogPile'
import type { DashboardTabProps } from '@/store/dashboard'
import {
  NO_HISTORY_FILTERS,
  type OrderHistoryFilters,
  orderQueries,
} from '@/store/orders/orderQueries'
import { TabTitle } from '@/ui/TabTitle'
import { type InvoiceDialogs, InvoiceModals } from '../invoices/InvoiceModals'
import { ActiveOrders } from './ActiveOrders'
import { CashBox } from './CashBox'
import { DayFigures } from './DayFigures'
import { EndedOrder } from './EndedOrder'
import { SalesHistory } from './SalesHistory'
import { useSalesHistory } from './useSalesHistory'

/** The order desk: the day's figures, the open orders, and all earlier ones. */
export function OrdersTab({ dashboard }: DashboardTabProps) {
  const { store, access } = dashboard
  const active = useQuery(orderQueries.active(store.id))
  const history = useSalesHistory(store.id)
  // One pile serves the open orders and the history; a dialog opened on another pile wouldn't
  // appear in the InvoiceModals below.
  const invoiceDialogs = useDialogPile<InvoiceDialogs>()
  // The invoice number in the address, or null without one. It also serves as the key of
  // EndedOrder, so another number starts that notice and its single read afresh.
  const asked = useSearchParams()[0].get('order')
  const activeSection = useRef<HTMLDivElement>(null)
  const historySection = useRef<HTMLDivElement>(null)
  const showHistory = (filters: Partial<OrderHistoryFilters>) => {
    // Starts from the empty filters, so leftovers can't narrow the result: after a search,
    // pressing the unpaid figure leaves payment_status as the only filter set.
    history.setFilters({ ...NO_HISTORY_FILTERS, ...filters })
    historySection.current?.scrollIntoView()
  }

  // EndedOrder waits for the active orders, because it stays silent for an order that is still
  // listed and can't tell before they are here.
  return (
    <>
      <div className="flex flex-wrap items-center justify-between gap-3">
        <TabTitle title="Pedidos" />
        <CashBox storeId={store.id} canOpenClose={access.canOpenCloseCash} />
      </div>
      <DayFigures
        storeId={store.id}
        active={active}
        onSales={() => showHistory({ ...rangeOf('today'), payment_status: 'paid' })}
        onActive={() => activeSection.current?.scrollIntoView()}
        onUnpaid={() => showHistory({ payment_status: 'unpaid' })}
      />
      {asked && active.data && (
        <EndedOrder
          key={asked}
          storeId={store.id}
          number={asked}
          active={active.data}
          onFind={(q) => showHistory({ q })}
        />
      )}
      <div ref={activeSection} className="scroll-mt-20">
        <ActiveOrders {...{ dashboard, active, invoiceDialogs }} />
      </div>
      <p className="flex items-center gap-3 pt-2 text-note font-semibold text-faint before:h-px before:flex-1 before:bg-line after:h-px after:flex-1 after:bg-line">
        Historial
      </p>
      <div ref={historySection} className="scroll-mt-20">
        <SalesHistory
          dashboard={dashboard}
          list={history}
          invoiceDialogs={invoiceDialogs}
          onTurnPage={() => historySection.current?.scrollIntoView()}
        />
      </div>
      <InvoiceModals storeId={store.id} dialogs={invoiceDialogs} />
    </>
  )
}
