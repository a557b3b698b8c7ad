/*
 * Shows one of the two tax books as a table, with a row of chips to switch between them. The
 * chosen book is local state and picks the query as well as the label and columns, so the rows and
 * their headings change together. The rows arrive already numbered by the query layer, and that
 * number serves as their key in the table.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatDate } from '@/core/format'
import { ChipRow } from '@/ui/ChipRow'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import type { SeniatBook } from '../bookRecords'
import { Loading } from './pieces'
import { bookQueries, type Placed, type SeniatLine } from './queries'
import type { SectionProps } from './section'
import { usd } from './texts'

type BookColumn = Column<Placed<SeniatLine>>

const INVOICE: BookColumn[] = [
  { title: '#', cell: (line) => line.invoice_number || '-' },
  { title: 'Fecha', cell: (line) => formatDate(line.fecha) || '-' },
]

/**
 * Typed by `SeniatBook`, so a book added to that type won't compile until it has a label and
 * columns here. The chips are built from these entries, in this order.
 */
const BOOKS: Record<SeniatBook, { label: string; columns: BookColumn[] }> = {
  sales: {
    label: 'Libro de Ventas',
    columns: [
      ...INVOICE,
      { title: 'Cliente', cell: (line) => line.cliente || '-' },
      { title: 'Total USD', isNumber: true, isMain: true, cell: (line) => usd(line.total_usdt) },
      { title: 'IVA', isNumber: true, cell: (line) => usd(line.tax_usdt) },
    ],
  },
  purchases: {
    label: 'Libro de Compras',
    columns: [
      ...INVOICE,
      { title: 'Proveedor', cell: (line) => line.proveedor || '-' },
      {
        title: 'Total USD',
        isNumber: true,
        isMain: true,
        // Purchases carry their total in `total_cost_usdt`, sales in `total_usdt`. `SeniatLine`
        // has the fields of both, so the compiler won't notice a mix-up.
        cell: (line) => usd(line.total_cost_usdt),
      },
      { title: 'RIF', cell: (line) => line.rif_proveedor || '-' },
    ],
  },
}

/** The two books that the tax authority asks for. */
export function TaxBooks({ storeId, period }: SectionProps) {
  const [book, setBook] = useState<SeniatBook>('sales')
  const lines = useQuery(bookQueries.seniat(storeId, book, period))
  return (
    <>
      <ChipRow
        label="Libro"
        options={Object.entries(BOOKS).map(([value, { label }]) => ({ value, label }))}
        value={book}
        onChange={(chosen) => setBook(chosen as SeniatBook)}
      />
      <DataTable
        key={book}
        {...BOOKS[book]}
        read={lines}
        keyOf={({ place }) => place}
        failure="No pudimos cargar el reporte"
        skeleton={<Loading>Cargando reporte...</Loading>}
        empty="No hay registros en este rango."
      />
    </>
  )
}
