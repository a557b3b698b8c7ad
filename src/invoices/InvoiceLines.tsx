import type { Invoice } from '@/store/orders/orderRecords'
import type { NamedColor } from '@/store/products/colorNames'
// Imported directly: with code that loads later, a ticket could be printed without its lines.
import { InvoiceItemRows } from './sheet/InvoiceItemRows'

/** The table of what was sold. */
export function InvoiceLines({
  invoice,
  currency,
  parseModifierColorFromName,
}: {
  invoice: Invoice
  currency: 'USD' | 'USDT'
  /**
   * Reads a colour in an option's name: `parseColorTag` on the public page, the rule of this name at the
   * till.
   */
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
        <InvoiceItemRows
          orderId={invoice.id}
          items={invoice.items}
          parseModifierColorFromName={parseModifierColorFromName}
        />
      </tbody>
    </table>
  )
}
