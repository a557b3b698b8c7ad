/*
 * Draws the headings of an invoice's table and leaves the rows to a component that is loaded
 * separately, with a placeholder row until it arrives. The currency only labels two headings: it
 * isn't passed to the rows, and no amount is converted here.
 */
import { Suspense } from 'react'
import type { NamedColor } from '@/core/colorNames'
import { lazyPart } from '@/core/lazyPart'
import type { Invoice } from '@/store/orderRecords'

/**
 * Used by the lazy component and by the early call below. Both import the same module, which is
 * loaded once.
 */
const loadRows = () => import('./InvoiceItemRows').then((m) => m.InvoiceItemRows)
const InvoiceItemRows = lazyPart(loadRows)
// Comes while the invoice is read; a failure shows when the rows are drawn.
loadRows().catch(() => undefined)

/** The table of what an invoice sold. */
export function InvoiceLines({
  invoice,
  currency,
  parseModifierColorFromName,
}: {
  invoice: Invoice
  currency: 'USD' | 'USDT'
  parseModifierColorFromName: (name: unknown) => NamedColor
}) {
  return (
    <table className="w-full">
      <thead className="text-note text-soft">
        <tr>
          <th className="py-2 pr-2 text-left font-medium">Producto</th>
          <th className="px-1.5 py-2 text-right font-medium">Cant.</th>
          <th className="px-1.5 py-2 text-right font-medium">P. unit {currency}</th>
          <th className="py-2 pl-1.5 text-right font-medium">Total {currency}</th>
        </tr>
      </thead>
      <tbody>
        <Suspense fallback={<LoadingRow />}>
          <InvoiceItemRows
            orderId={invoice.id}
            items={invoice.items}
            parseModifierColorFromName={parseModifierColorFromName}
          />
        </Suspense>
      </tbody>
    </table>
  )
}

/**
 * It stands inside the table body, so it must be a row. Its cell spans the four columns of the
 * heading.
 */
const LoadingRow = () => (
  <tr>
    <td colSpan={4} className="py-6 text-center text-soft">
      Cargando documentos...
    </td>
  </tr>
)
