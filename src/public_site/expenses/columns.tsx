/*
 * Defines how the fields of an expense look in a table, so that several tabs can share the
 * columns.
 */
import { formatUsd } from '@/core/format'
import { Badge } from '@/ui/Badge'
import type { Column } from '@/ui/lists/DataTable'
import type { MarketingExpense } from './expenses'

/**
 * Raises the first letter of each word and leaves the rest alone: 'distrito capital' becomes
 * 'Distrito Capital'. The pattern matches accented letters too, so 'ávila' becomes 'Ávila'.
 */
export const titleCased = (text: string) =>
  text.replace(/(^|\s)\p{L}/gu, (start) => start.toUpperCase())

/** One line in a table, the whole text on a card. */
const oneLine = (text: string) => (
  <span title={text} className="@lg:line-clamp-1 @lg:break-all">
    {text}
  </span>
)

/**
 * satisfies checks each column but keeps the keys known to the compiler, so a tab can pick
 * EXPENSE_COLUMNS.usd by name.
 */
export const EXPENSE_COLUMNS = {
  date: { title: 'Fecha', cell: ({ fecha }) => <span className="whitespace-nowrap">{fecha}</span> },
  month: { title: 'Mes', cell: ({ mes }) => mes },
  category: { title: 'Categoría', cell: ({ categoria }) => <Badge>{categoria}</Badge> },
  description: { title: 'Descripción', cell: ({ descripcion }) => oneLine(descripcion) },
  store: { title: 'Tienda', cell: ({ tiendaId }) => oneLine(tiendaId) },
  location: { title: 'Ubicación', cell: ({ ubicacion }) => titleCased(ubicacion) },
  usd: { title: 'USD', cell: ({ montoUSD }) => formatUsd(montoUSD), isNumber: true, isMain: true },
} satisfies Record<string, Column<MarketingExpense>>
