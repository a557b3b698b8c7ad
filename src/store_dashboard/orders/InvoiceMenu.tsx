import { Ban, Ellipsis, History, Pencil } from 'lucide-react'
import type { DialogPile } from '@/core/screens/dialogPile'
import type { Order } from '@/store/orders/orderRecords'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/overlays/Menu'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'

/** Corrects a sale, or shows who did; for whoever may manage invoices. */
export const InvoiceMenu = ({
  order,
  invoiceDialogs: { open },
}: {
  order: Order
  invoiceDialogs: DialogPile<InvoiceDialogs>
}) => (
  <Menu
    trigger={
      <IconButton
        isPlain
        label="Opciones de la factura"
        icon={<Ellipsis />}
        className="-my-1 -mr-2"
      />
    }
    items={[
      {
        label: 'Anular',
        icon: <Ban />,
        isDangerous: true,
        onSelect: () => open('void', order),
      },
      { label: 'Editar', icon: <Pencil />, onSelect: () => open('edit', order) },
      { label: 'Log', icon: <History />, onSelect: () => open('audit', order) },
    ]}
  />
)
