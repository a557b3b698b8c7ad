import { Link } from 'react-router'
import { formatBs, formatInvoiceNumber, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import { SupportLink } from '@/core/links/SupportLink'
import { useAuth } from '@/core/session/session'
import { useKnownRates } from '@/store/money/useRates'
import { debtOf, overpaidFor } from '@/store/orders/debts'
import type { Invoice } from '@/store/orders/orderRecords'
import { awaitsAcceptance, buyerOf, hasEnded, isCancelled } from '@/store/orders/orderStatus'
import { owedOnReceipt } from '@/store/orders/paymentsDue'
import { stepOf } from '@/store/orders/progress'
import { firesGivenBack, refundAdvice, refundDue } from '@/store/orders/refunds'
import { useStoreStaff } from '@/store/people/staffPermissions'
import { Notice } from '@/ui/Badge'

/** An order's progress. Guests get no messages, so this is all they can follow. */
export function OrderState({ invoice, slug }: { invoice: Invoice; slug: string }) {
  const { status, payment_status, corrected_by, delivery_photo_url } = invoice
  const isRungUp = status === 'pending' && !awaitsAcceptance(invoice)
  const step = !isRungUp && stepOf(invoice)
  const isOpen = step && !hasEnded(status)
  // A corrected invoice asks for no money: the new one does.
  const next = payment_status === 'unpaid' && !isCancelled(status) ? corrected_by : null
  const owed = isOpen && !next && owedOnReceipt(invoice)
  const debt = owed || next ? 0 : debtOf(invoice)
  const overpaid = isOpen && !next && overpaidFor(invoice)
  // Debts are in dollars, so they are shown at today's rate and not at that of the order.
  const { bs: today } = useKnownRates()
  return (
    <div role="status" className="empty:contents">
      {isCancelled(status) && (
        <Notice tone="bad" title={status === 'void' ? 'Factura anulada' : 'Pedido cancelado'}>
          {corrected_by && (
            <p>
              Ahora es la <InvoiceLink slug={slug} number={corrected_by} />.
            </p>
          )}
          <Refund {...{ invoice, slug }} />
        </Notice>
      )}
      {step && <p className="font-semibold print:hidden">{step}</p>}
      {step && awaitsAcceptance(invoice) && <WhenItIsLate {...{ invoice, slug }} />}
      {next && (
        <p>
          Solo se paga la <InvoiceLink slug={slug} number={next} />, que corrige esta.
        </p>
      )}
      {owed && <p className="print:hidden">Por pagar al recibirlo: {owed}</p>}
      {debt > 0 && (
        <p className="print:hidden">
          Por pagar: {formatUsd(debt)}
          {today && ` (${formatBs(debt * today)} hoy)`}
        </p>
      )}
      {overpaid && <p className="print:hidden">Pagado de más, a devolver: {overpaid}</p>}
      {step && delivery_photo_url && <ArrivalLink {...{ invoice, slug }} />}
    </div>
  )
}

const InvoiceLink = ({ slug, number }: { slug: string; number: number }) => (
  <Link to={paths.invoice(slug, number)} className="font-semibold text-accent underline">
    factura #{formatInvoiceNumber(number)}
  </Link>
)

/** Whether the viewer is on the store's staff. For an order of their own, staff count as the buyer. */
function useSellingSide(invoice: Invoice, slug: string) {
  const { user } = useAuth()
  const isBuyer = user !== null && invoice.customer_id === user.id
  const { data: staff, isLoading } = useStoreStaff(user && !isBuyer ? slug : '')
  return { user, isSeller: Boolean(staff), isLoading }
}

interface SideProps {
  invoice: Invoice
  slug: string
}

/** Offers help with a late order: the store may have closed for good, with the buyer's money. */
function WhenItIsLate({ invoice, slug }: SideProps) {
  const { isSeller, isLoading } = useSellingSide(invoice, slug)
  if (isSeller || isLoading) return null
  return (
    <p className="text-note text-soft print:hidden">
      ¿Tarda? Pregúntale en su chat (🏬). Si no responde: <SupportLink />
    </p>
  )
}

/** Lets the buyer confirm a delivery, which pays the driver. Staff confirm it in their list of orders. */
function ArrivalLink({ invoice, slug }: SideProps) {
  const { user, isSeller, isLoading } = useSellingSide(invoice, slug)
  if (!user || isSeller || isLoading) return null
  return (
    <Link to={paths.transport} className="font-semibold text-accent underline print:hidden">
      Confirma que lo entregaron
    </Link>
  )
}

/** Says what has to be given back: to the buyer, who asks for it, and to staff, who return it. */
function Refund({ invoice, slug }: SideProps) {
  const { isSeller, isLoading } = useSellingSide(invoice, slug)
  if (isLoading) return null
  if (isSeller) return refundDue(invoice, buyerOf(invoice))
  return [refundAdvice(invoice), firesGivenBack(invoice)].filter(Boolean).join(' ')
}
