/*
 * Lists the user's orders in a dialog, each with its store, invoice, planned time, states and
 * total. The orders and their limit belong to the caller: the button below the list only calls
 * back, and more rows arrive through a new value of `orders`. An order whose invoice path can be
 * built leads to that page in a new tab.
 */
import { ExternalLink, Package } from 'lucide-react'
import { formatDate, formatInvoiceNumber, formatUsd } from '@/core/format'
import { paths } from '@/core/links/paths'
import type { DialogControl } from '@/core/screens/dialogPile'
import { stateText } from '@/store/stateText'
import { Badge, type Tone } from '@/ui/Badge'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { LoadedList, type Read } from '@/ui/lists/Loaded'
import { Sentence } from '../page/ProfileSection'
import type { MyOrder } from '../records'
import { ProfileSheetModal } from './ProfileSheetModal'
import { dueText, paymentText, storeText } from './rowTexts'

/**
 * Keyed by `unknown`, so that any status can be looked up without a cast. `OrderRow` gives a
 * missing status the tone of 'pending', and one not listed here, such as 'confirmed', the tone
 * 'accent'.
 */
const TONES = new Map<unknown, Tone>([
  ['pending', 'warning'],
  ['completed', 'good'],
  ['cancelled', 'bad'],
  ['void', 'bad'],
])

export const MyOrdersModal = ({
  orders,
  limit,
  onMore,
  ...control
}: DialogControl & {
  orders: Read<MyOrder[]>
  /** How many were asked for. */
  limit: number
  /**
   * Must raise `limit`; the dialog keeps no count of its own.
   */
  onMore: () => void
}) => (
  <ProfileSheetModal
    {...control}
    icon={<Package />}
    title="Mis pedidos"
    count={orders.data?.length}
  >
    <LoadedList
      label="Pedidos"
      read={orders}
      skeleton={<Sentence>Cargando pedidos...</Sentence>}
      failure="Error al cargar tus pedidos."
      empty="Aún no tienes pedidos registrados."
    >
      {(order) => <OrderRow key={order.id} order={order} />}
    </LoadedList>
    <EarlierButton read={orders} limit={limit} onPress={onMore} />
  </ProfileSheetModal>
)

function OrderRow({ order }: { order: MyOrder }) {
  const { store_slug, invoice_number, status } = order
  // Falsy unless slug and number are both there; the store's name is then plain text. The link
  // below appends `?from=orders`, so this path must not bring a query of its own.
  const invoice = store_slug && invoice_number && paths.invoice(store_slug, invoice_number)
  // The pointer and hover styles hang on `has-[a]`, so only rows with a link look clickable. An
  // ended order has an empty `dueText`, and `empty:hidden` then takes its line out of the grid,
  // gap included.
  return (
    <li
      data-openable
      className="flex items-center gap-3 px-4 py-3 has-[a]:cursor-pointer has-[a]:hover:bg-raised"
    >
      <div className="grid min-w-0 flex-1 gap-1 text-note text-soft">
        <div className="text-body font-semibold text-ink wrap-anywhere">
          {invoice ? (
            <a
              href={`${invoice}?from=orders`}
              target="_blank"
              rel="noopener noreferrer"
              data-opener
            >
              {storeText(order)}
              <ExternalLink className="ml-1.5 inline size-3.5 text-accent" />
            </a>
          ) : (
            storeText(order)
          )}
        </div>
        <div>
          Factura #{formatInvoiceNumber(invoice_number)} · {formatDate(order.created_at) || '-'}
        </div>
        <div className="font-semibold text-ink empty:hidden">{dueText(order)}</div>
        <div className="flex flex-wrap items-center gap-2">
          <Badge tone={TONES.get(status || 'pending') ?? 'accent'}>{stateText(status)}</Badge>
          Pago: {paymentText(order)}
        </div>
      </div>
      <div className="text-right">
        <div className="font-semibold">{formatUsd(order.total_usdt)}</div>
        <div className="text-note text-faint">USD</div>
      </div>
    </li>
  )
}
