import { useQuery } from '@tanstack/react-query'
import { CircleCheck, X } from 'lucide-react'
import { useEffect, useEffectEvent } from 'react'
import { Link } from 'react-router'
import { formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useRefetchOnNews } from '@/core/net/useRefetchOnNews'
import { orderQueries } from '@/store/orders/orderQueries'
import { awaitsAcceptance, hasEnded } from '@/store/orders/orderStatus'
import { stepOf } from '@/store/orders/progress'
import { isGarageSale } from '@/store/storeTraits'
import { buttonClass } from '@/ui/Button'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { takeLostFocus } from '@/ui/takeLostFocus'
import type { PlacedOrder } from './usePlacedOrder'

/** Leads to a placed order's invoice. A guest has no other way to it, so it stays until it is closed. */
export const PlacedOrderNotice = ({
  slug,
  order,
  onClose,
}: {
  slug: string
  order: PlacedOrder
  onClose: () => void
}) => (
  <Docked at="above">
    <section aria-label="Tu pedido" className="flex items-center gap-2">
      <CircleCheck className="size-5 shrink-0 text-good" />
      {/* The cart's button disappears with the cart, so the keyboard's focus moves here. */}
      <p ref={takeLostFocus} tabIndex={-1} className="min-w-0 flex-1 font-semibold outline-none">
        Pedido enviado
        <span className="block text-note font-normal text-soft">
          #{formatInvoiceNumber(order.invoiceNumber)}.{' '}
          {isGarageSale({ slug }) ? (
            'Acuerda la entrega con quien vende'
          ) : order.customerId ? (
            <Progress {...{ order, onClose }} />
          ) : (
            'Mira en tu factura si la tienda lo acepta'
          )}
        </span>
      </p>
      <Link
        to={paths.invoice(slug, order.invoiceNumber)}
        className={buttonClass({ size: 'small' })}
      >
        Ver factura
      </Link>
      <IconButton isPlain label="Cerrar aviso" icon={<X />} onClick={onClose} />
    </section>
  </Docked>
)

/** How far the order is. Once nothing more changes the notice closes: the profile has the order. */
function Progress({ order, onClose }: { order: PlacedOrder; onClose: () => void }) {
  const reading = useQuery({
    ...orderQueries.invoice(order.storeId, String(order.invoiceNumber)),
    refetchOnMount: 'always',
  })
  useRefetchOnNews(reading)
  const invoice = reading.data
  const step = invoice && stepOf(invoice)
  const isOver = hasEnded(invoice?.status) && !step
  const end = useEffectEvent(onClose)
  useEffect(() => {
    if (isOver) end()
  }, [isOver])
  return !invoice || awaitsAcceptance(invoice)
    ? 'Te avisaremos en tu buzón cuando la tienda lo acepte'
    : step
}
