import type { ReactNode } from 'react'
import { hourInVenezuela } from '@/core/dates/venezuela'
import { formatBs, formatCount, formatDateTime, formatUsd } from '@/core/format'
import { useAuth } from '@/core/session/session'
import { answersInShort } from '@/options/answersInShort'
import { optionText } from '@/options/optionText'
import type { CartLine } from '@/store/orders/cartRecords'
import { formatSchedule, hourWith } from '@/store/orders/schedule'
import { cartLineTotal } from '@/store/products/prices'
import { departureDay, tripOf } from '@/store/products/trips'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { DialogPoint } from '@/ui/overlays/Dialog'
import { AtTheDoor } from './AtTheDoor'
import type { Basket } from './basket'
import type { OrderDetails } from './orderDetails'
import { QuoteStatus } from './QuoteStatus'
import { ScheduleField } from './ScheduleField'
import type { Delivery } from './useDelivery'
import type { Payment } from './usePayment'

/** Whether goods have a time of their own, as an appointment or a trip. The order's date doesn't move it. */
const hasOwnTime = ({ appointment, product }: CartLine) => Boolean(appointment || tripOf(product))

/** What is paid, and what else was said about the order. */
export function PaymentSummary({
  payment: { figures, rates, displayCurrencies },
  location,
  basket,
  delivery,
  onDeliver,
  details,
  onDetails,
  onEditDetails,
}: {
  payment: Payment
  /** The store's current place: even regular customers may not know that it has moved. */
  location: Store['location']
  basket: Basket
  delivery: Delivery
  /** Asks for an address. Absent if the store doesn't deliver. */
  onDeliver?: () => void
  details: OrderDetails
  onDetails: (change: Partial<OrderDetails>) => void
  onEditDetails: () => void
}) {
  const { user } = useAuth()
  const { total } = figures
  const place = delivery.place.words.trim()
  // Appointments alone leave nothing to pick up, and the staff may come to the buyer.
  const visits =
    !delivery.place.wanted &&
    basket.items.every(({ appointment }) => appointment?.start_at) &&
    basket.items
      .map(({ appointment: hour }) => hourWith(formatDateTime(hour?.start_at), hour?.staff_name))
      .join(' · ')
  return (
    <div className="grid gap-3">
      <DialogPoint>
        <div className="text-soft">Total a pagar</div>
        <div className="text-figure">{formatUsd(total)}</div>
        <div className="flex flex-wrap gap-x-4 text-soft">
          {displayCurrencies.includes('ves') && <span>≈ {formatBs(total * rates.bs)}</span>}
          {displayCurrencies.includes('fires') && (
            <span>≈ {formatCount(total * rates.fires)} 🔥</span>
          )}
        </div>
      </DialogPoint>
      <SummaryRow
        label={visits ? 'Cita' : 'Entrega'}
        value={visits || (delivery.place.wanted ? 'Delivery' : 'Retiro en la tienda')}
        action={
          // The delivery can be chosen here, before paying, because it changes the total.
          !visits &&
          onDeliver && (
            <Button look="plain" size="small" className="-my-2 -mr-4" onClick={onDeliver}>
              Cambiar
            </Button>
          )
        }
      >
        {visits && (
          <p className="text-note text-soft empty:hidden">
            {basket.items
              .map(({ appointment }) => hourInVenezuela(appointment?.start_at))
              .filter(Boolean)
              .join(' · ')}
          </p>
        )}
        {!visits && !delivery.place.wanted && (
          <p className="text-note wrap-anywhere text-soft empty:hidden">
            {location?.address || location?.label}
          </p>
        )}
        {delivery.place.wanted && (
          <>
            <div className="max-h-16 overflow-y-auto text-note wrap-anywhere text-soft">
              {place || 'Falta la dirección'}
            </div>
            {/* Well below "Cambiar", so that the thumb doesn't press the wrong one. */}
            <Button
              look="plain"
              size="small"
              className="mt-1 -ml-4"
              onClick={() => delivery.want(false)}
            >
              Quitar delivery
            </Button>
          </>
        )}
        <div className="mt-2 grid gap-2 empty:hidden">
          <AtTheDoor address={place} visitorsPhone={details.phone} />
        </div>
        {place && delivery.quote.state !== 'ready' && (
          <div className="mt-2">
            <QuoteStatus {...delivery.quote} />
          </div>
        )}
      </SummaryRow>
      <Schedule
        items={basket.items}
        value={details.scheduledFor}
        onChange={(scheduledFor) => onDetails({ scheduledFor })}
      />
      {!user && details.name.trim() && (
        <SummaryRow label="Invitado" value={details.name}>
          <Button look="plain" size="small" className="-ml-4" onClick={onEditDetails}>
            Cambiar mis datos
          </Button>
        </SummaryRow>
      )}
      <Goods basket={basket} />
    </div>
  )
}

/** When the order is wanted, as far as its goods have no time of their own. */
function Schedule({
  items,
  value,
  onChange,
}: {
  items: readonly CartLine[]
  value: string | null
  onChange: (value: string | null) => void
}) {
  const { user } = useAuth()
  if (value !== null) {
    return (
      <SummaryRow label="Pedido programado" value={formatSchedule(value) || 'Sin fecha'}>
        {user && (
          <div className="mt-2">
            <ScheduleField {...{ value, onChange }} />
          </div>
        )}
        <Button look="plain" size="small" className="-ml-4" onClick={() => onChange(null)}>
          Pedir para ahora
        </Button>
      </SummaryRow>
    )
  }
  if (items.every(hasOwnTime)) return null
  return (
    <>
      {items.some(({ appointment }) => appointment) && (
        <p className="text-note text-coin">Solo la cita tiene fecha: lo demás se prepara ya.</p>
      )}
      {/* Visitors find this in the form for their data. */}
      {user && (
        <Button
          look="plain"
          size="small"
          className="-my-2 -ml-4 justify-self-start"
          onClick={() => onChange('')}
        >
          Pedir para otra fecha y hora
        </Button>
      )}
    </>
  )
}

/** The goods that are paid. They come last, because the list may be long, and a phone leaves them out. */
const Goods = ({ basket: { items, fee } }: { basket: Basket }) => (
  <ul className="grid gap-1.5 border-t border-line pt-3 max-md:hidden">
    {items.map((line) => (
      <GoodsRow
        key={line.signature}
        name={`${line.quantity} × ${line.name}`}
        choice={[
          departureDay(line.product),
          ...line.modifiers.map(optionText),
          answersInShort(line),
        ]}
        total={cartLineTotal(line)}
      />
    ))}
    {fee > 0 && <GoodsRow name="Delivery" total={fee} />}
  </ul>
)

const GoodsRow = ({
  name,
  choice = [],
  total,
}: {
  name: string
  choice?: (string | undefined)[]
  total: number
}) => (
  <li className="flex justify-between gap-3">
    <span className="min-w-0 wrap-anywhere">
      {name}
      <span className="block text-note text-soft">{choice.filter(Boolean).join(', ')}</span>
    </span>
    <span className="text-soft">{formatUsd(total)}</span>
  </li>
)

const SummaryRow = ({
  label,
  value,
  action,
  children,
}: {
  label: string
  value: string
  /** A button beside the value. */
  action?: ReactNode
  children?: ReactNode
}) => (
  <div className="border-t border-line pt-3">
    <div className="flex justify-between gap-3">
      <span className="text-soft">{label}</span>
      <span className="flex items-center font-semibold">
        {value}
        {action}
      </span>
    </div>
    {children}
  </div>
)
