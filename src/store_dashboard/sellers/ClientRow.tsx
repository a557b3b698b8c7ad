/*
 * Shows one client of a field seller as a row, with its contact data, its orders so far and three
 * actions. The row holds no state: editing and ordering open a dialog in the pile passed from
 * above, while removal is left to the caller, which can ask first.
 */
import { Pencil, Phone, ShoppingBag, Store, Trash2 } from 'lucide-react'
import { countOf, formatUsd } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { toNumber } from '@/core/numbers'
import type { DialogPile } from '@/core/screens/dialogPile'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import type { OfflineClient } from '../sellerRecords'

/**
 * The names of the dialogs and what each is opened with. The form's client is optional, and
 * leaving it out means a new client; an order can't be opened without one.
 */
export interface ClientDialogs {
  form: { client?: OfflineClient }
  order: OfflineClient
}

export function ClientRow({
  client,
  dialogs,
  onRemove,
}: {
  client: OfflineClient
  dialogs: DialogPile<ClientDialogs>
  onRemove: () => void
}) {
  // Each of these may be null or missing. Without a shop name the avatar gets an icon, without a
  // contact the dot before it goes too, and the order figures appear only from the first order on,
  // so a new client shows no '0 pedidos'.
  const { store_name, contact_name, order_count, notes } = client
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-1 px-4 py-3">
      <Avatar
        isSquare
        name={store_name ?? ''}
        src={client.photo_url && mediaUrl(client.photo_url)}
        fallback={store_name ? undefined : <Store />}
        className="size-11"
      />
      <div className="min-w-0 flex-1 basis-52 wrap-anywhere">
        <p className="font-semibold">{store_name}</p>
        <p className="flex flex-wrap gap-x-3 text-note text-soft *:flex *:items-center *:gap-1 [&_svg]:size-3.5 [&_svg]:shrink-0">
          <span>
            <Phone /> {client.phone_normalized || client.phone}
            {contact_name && ` • ${contact_name}`}
          </span>
          {toNumber(order_count) > 0 && (
            <span>
              <ShoppingBag /> {countOf(order_count, 'pedido')} (
              {formatUsd(client.total_orders_usdt)})
            </span>
          )}
        </p>
        {notes && <p className="line-clamp-2 text-note text-faint">{notes}</p>}
      </div>
      <div className="ml-auto flex items-center gap-1">
        <IconButton
          isPlain
          label="Editar"
          icon={<Pencil />}
          onClick={() => dialogs.open('form', { client })}
        />
        <IconButton isPlain label="Eliminar" icon={<Trash2 />} onClick={onRemove} />
        <Button
          size="small"
          className="ml-1 max-sm:min-h-11 max-sm:px-5 max-sm:text-body"
          onClick={() => dialogs.open('order', client)}
        >
          Pedido
        </Button>
      </div>
    </li>
  )
}
