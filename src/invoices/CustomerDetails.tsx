/*
 * Draws what an invoice says about its buyer beside how the order was placed, with a link to the
 * buyer's CV underneath. It works from the one invoice it is given: it fetches nothing and keeps
 * no state. Most lines appear only when their value is present, while the buyer's name and the
 * order's type are always drawn. The payment references stay off the paper.
 */
import { momentInVenezuela } from '@/core/dates/venezuela'
import { displayText, formatDate, toDate } from '@/core/format'
import { resolveDocumentUrl } from '@/documents/resolveDocumentUrl'
import type { Invoice } from '@/store/orders/orderRecords'
import { alsoPaying, buyerOf } from '@/store/orders/orderStatus'
import { transfersOf } from '@/store/orders/references'
import { scheduleText } from '@/store/orders/schedule'

/** The buyer, and how the order was placed. */
export function CustomerDetails({ invoice }: { invoice: Invoice }) {
  // `customer` may be missing; the name then still goes through `buyerOf`, with "Consumidor final"
  // as the last resort.
  const { customer, type, table_number, seller, customer_cv, appointments } = invoice
  // Decides whether the CV paragraph is drawn at all: a date without a file address shows nothing.
  const cv = resolveDocumentUrl(customer_cv?.pdf_url)
  // An empty result takes the brackets around the date away too.
  const cvDate = formatDate(customer_cv?.last_generated_at)
  // Worded as of the day of issue, which printed invoices name above.
  const schedule = scheduleText(invoice, toDate(invoice.created_at) ?? undefined)
  return (
    <div className="grid gap-4 @lg:grid-cols-2">
      <section>
        <h2 className="text-note font-medium text-soft">Cliente</h2>
        <p className="font-semibold">{buyerOf(invoice) || 'Consumidor final'}</p>
        {customer?.ci && <p>CI: {customer.ci}</p>}
        {customer?.phone && <p>Teléfono: {customer.phone}</p>}
        {customer?.email && <p className="wrap-anywhere">Email: {customer.email}</p>}
      </section>
      <section>
        <h2 className="text-note font-medium text-soft">Detalles</h2>
        <p>Tipo: {displayText(type)}</p>
        {schedule && <p className="font-semibold">{schedule}</p>}
        {appointments?.map(({ id, service_name, start_at, staff_name }) => (
          <p key={id} className="font-semibold">
            Cita: {momentInVenezuela(start_at)} · {service_name || 'Servicio'}
            {staff_name && ` con ${staff_name}`}
          </p>
        ))}
        {table_number && <p>Mesa / Ref: {displayText(table_number)}</p>}
        {seller && (
          <p>Vendedor: {displayText(seller.name) || displayText(seller.username) || '-'}</p>
        )}
        {/* For comparing with the bank's statement; only the store gets these references. */}
        {transfersOf(invoice).map((transfer) => (
          <p key={transfer} className="wrap-anywhere print:hidden">
            Pago: {transfer}
            {alsoPaying(invoice)}
          </p>
        ))}
      </section>
      {cv && (
        <p className="@lg:col-span-2">
          Currículum del cliente{cvDate && ` (actualizado ${cvDate})`}{' '}
          <a
            href={cv}
            target="_blank"
            rel="noopener noreferrer"
            className="font-semibold text-accent underline"
          >
            Ver CV / PDF
          </a>
        </p>
      )}
    </div>
  )
}
