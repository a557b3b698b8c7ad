/*
 * Offers the three invoice actions of an order behind one icon button. Choosing one only opens its
 * dialog on the shared pile, with the order handed along.
 */
import { Ban, Ellipsis, History, Pencil } from 'lucide-react'
import type { DialogPile } from '@/core/screens/dialogPile'
import { LateMenu } from '@/core/screens/lateDialogs'
import type { Order } from '@/store/orders/orderRecords'
import { IconButton } from '@/ui/IconButton'
import type { InvoiceDialogs } from '../invoices/InvoiceModals'

/** Corrects a sale or shows its changes; for staff who may manage invoices. */
export const InvoiceMenu = ({
  order,
  invoiceDialogs: { open },
}: {
  order: Order
  /**
   * Must be the pile that the tab also gives to InvoiceModals. The right to manage invoices isn't
   * checked here, so callers check it before they draw the menu.
   */
  invoiceDialogs: DialogPile<InvoiceDialogs>
}) => (
  <LateMenu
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
