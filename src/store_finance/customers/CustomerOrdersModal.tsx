/*
 * Shows a customer's orders in a dialog, with a button for earlier ones. The limit is an argument
 * of the query, so pressing the button asks for a longer list and not for a next page. The query
 * stays off while the dialog is closed.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatDate, formatUsd } from '@/core/format'
import type { DialogControl } from '@/core/screens/dialogPile'
import type { WireId } from '@/core/wire'
import { type Customer, customerQueries } from '@/store/people/customers'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'

/**
 * Both the first length and the step: the limit goes 50, 100, 150.
 */
const AT_ONCE = 50

export function CustomerOrdersModal({
  storeId,
  customer,
  ...control
}: DialogControl & { storeId: WireId; customer: Customer }) {
  const [limit, setLimit] = useState(AT_ONCE)
  // enabled comes after the spread, so it wins over a value that customerQueries might bring
  // along.
  const orders = useQuery({
    ...customerQueries.orders(storeId, customer.user_id, limit),
    enabled: control.isOpen,
  })
  return (
    <Dialog
      {...control}
      title="Historial de Pedidos"
      note={customer.display_name || customer.username}
    >
      <LoadedList
        label="Pedidos"
        read={orders}
        failure="No pudimos cargar los pedidos"
        empty="No hay pedidos registrados."
      >
        {({ id, order_number, created_at, status, total_usdt }) => (
          <ListRow
            key={id}
            title={`Pedido #${order_number || String(id).slice(0, 8)}`}
            note={[created_at && formatDate(created_at), status].filter(Boolean).join(' • ')}
            end={formatUsd(total_usdt)}
          />
        )}
      </LoadedList>
      <EarlierButton read={orders} limit={limit} onPress={() => setLimit(limit + AT_ONCE)} />
    </Dialog>
  )
}
