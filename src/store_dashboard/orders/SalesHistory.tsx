import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useNavigate } from 'react-router'
import {
  countOf,
  displayText,
  formatBs,
  formatDateTime,
  formatInvoiceNumber,
  formatUsd,
} from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { Dashboard } from '@/store/dashboard'
import { orderQueries } from '@/store/orders/orderQueries'
import type { Order } from '@/store/orders/orderRecords'
import { orderTypeLabel } from '@/store/orders/orderStatus'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { NoRows, partOf } from '@/ui/lists/Loaded'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { HistoryFilters, type HistoryList } from './HistoryFilters'
import { HistoryPager } from './HistoryPager'
import { DeliveryChip, DeliveryPhotos, invoicePathOf, STATUS_TONES } from './orderMarks'

export const PAGE_SIZE = 25

const quiet = (text: string | number | null | undefined) => (
  <span className="text-note whitespace-nowrap text-soft">{text || '-'}</span>
)

const columnsFor = (vesPerUsdt: number | null): (Column<Order> & { needsRoom?: boolean })[] => [
  { title: 'Factura #', cell: (order) => formatInvoiceNumber(order.invoice_number) },
  { title: 'Cliente', cell: (order) => displayText(order.customer_name) || '-' },
  { title: 'CI', needsRoom: true, cell: (order) => quiet(order.customer_ci) },
  {
    title: 'Vendedor',
    cell: (order) => quiet(displayText(order.seller_display_name || order.seller_username)),
  },
  { title: 'Tipo', cell: (order) => quiet(orderTypeLabel(order.type)) },
  {
    title: 'Estado',
    cell: (order) => (
      <span className="inline-flex flex-wrap items-center gap-1.5 @lg:max-w-34">
        <Badge tone={STATUS_TONES[order.status] ?? 'warning'}>
          {displayText(order.status)} · {displayText(order.payment_status)}
        </Badge>
        <DeliveryChip isSmall order={order} />
        <DeliveryPhotos isSmall order={order} />
      </span>
    ),
  },
  {
    title: 'Total USD',
    isNumber: true,
    isMain: true,
    cell: (order) => formatUsd(order.total_usdt),
  },
  {
    title: 'Total Bs',
    isNumber: true,
    needsRoom: true,
    cell: (order) => quiet(vesPerUsdt && formatBs(toNumber(order.total_usdt) * vesPerUsdt)),
  },
  { title: 'Fecha / hora', cell: (order) => quiet(formatDateTime(order.created_at)) },
]

/** Every order of the store, a page at a time; filters and page stand in the address. */
export function SalesHistory({
  dashboard: { store, vesPerUsdt },
  list,
  onTurnPage,
}: {
  dashboard: Dashboard
  list: HistoryList
  onTurnPage: () => void
}) {
  const navigate = useNavigate()
  const hasRoom = useMediaQuery('(width >= 80rem)', { noSsr: true })
  const { setOffset } = list
  const page = Math.floor(list.offset / PAGE_SIZE)
  const history = useQuery({
    ...orderQueries.history(store.id, page, PAGE_SIZE, list.filters),
    placeholderData: keepPreviousData,
  })
  const total = history.data?.total ?? 0

  // The page of an old link may no longer exist.
  const lastPage = Math.max(0, Math.ceil(total / PAGE_SIZE) - 1)
  const isPastTheEnd = history.isSuccess && !history.isPlaceholderData && page > lastPage
  useEffect(() => {
    if (isPastTheEnd) setOffset(lastPage * PAGE_SIZE)
  }, [isPastTheEnd, lastPage, setOffset])

  return (
    <Section
      className="@container/history [&_:is(td,th)]:@xl/history:not-first:px-2.5"
      title={
        <span className="flex flex-wrap items-center gap-x-2">
          Historial de ventas {total > 0 && <Badge>{countOf(total, 'registro')}</Badge>}
        </span>
      }
      action={
        list.isFiltered && (
          <Button look="plain" size="small" className="-my-1 shrink-0" onClick={list.clearFilters}>
            ✕ Limpiar filtros
          </Button>
        )
      }
    >
      <HistoryFilters storeId={store.id} list={list} />
      <DataTable
        label="Historial de ventas"
        read={partOf(history, ({ rows }) => rows)}
        columns={columnsFor(vesPerUsdt).filter(({ needsRoom }) => hasRoom || !needsRoom)}
        keyOf={({ id }) => id}
        onOpen={(order) => {
          const path = invoicePathOf(store.slug, order)
          if (path) void navigate(path)
        }}
        skeleton={<NoRows>Cargando historial...</NoRows>}
        failure="No se pudo cargar el historial de ventas."
        empty={
          list.isFiltered
            ? 'Sin resultados para los filtros aplicados.'
            : 'Aún no hay ventas registradas.'
        }
      />
      <HistoryPager
        {...{ page, total }}
        size={PAGE_SIZE}
        onPage={(next) => {
          setOffset(next * PAGE_SIZE)
          onTurnPage()
        }}
      />
    </Section>
  )
}
