import { CircleCheck, X } from 'lucide-react'
import { Link } from 'react-router'
import { formatInvoiceNumber } from '@/core/format'
import { paths } from '@/core/links/paths'
import { isGarageSale } from '@/store/storeTraits'
import { buttonClass } from '@/ui/Button'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import type { PlacedOrder } from './usePlacedOrder'

/** The way to the invoice stays in sight: a guest has no other. */
export const PlacedOrderNotice = ({
  slug,
  order: { invoiceNumber, customerId },
  onClose,
}: {
  slug: string
  order: PlacedOrder
  onClose: () => void
}) => (
  <Docked at="above">
    <section aria-label="Tu pedido" className="flex items-center gap-2">
      <CircleCheck className="size-5 shrink-0 text-good" />
      <p className="min-w-0 flex-1 font-semibold">
        Pedido enviado
        <span className="block text-note font-normal text-soft">
          #{formatInvoiceNumber(invoiceNumber)}.{' '}
          {isGarageSale({ slug })
            ? 'Acuerda la entrega con quien vende'
            : customerId
              ? 'Te avisaremos en tu buzón cuando la tienda lo acepte'
              : 'Mira en tu factura si la tienda lo acepta'}
        </span>
      </p>
      <Link to={paths.invoice(slug, invoiceNumber)} className={buttonClass({ size: 'small' })}>
        Ver factura
      </Link>
      <IconButton isPlain label="Cerrar aviso" icon={<X />} onClick={onClose} />
    </section>
  </Docked>
)
