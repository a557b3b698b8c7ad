import { Store as StoreIcon, Trash2 } from 'lucide-react'
import { formatUsd } from '@/core/format'
import { mediaUrlVersioned } from '@/core/media'
import { PriceDisplay } from '@/core/PriceDisplay'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Stepper } from '@/ui/Stepper'
import { hasDeliveryLine } from '../cartLines'
import { useCart } from '../CartProvider'
import type { CurrencySnapshot } from '@/store/orderRecords'
import { cartLineTotal } from '@/store/prices'
import type { CartLine, CartStoreGroup } from '@/store/cartRecords'

/** One store's lines, and what it takes to bring them. */
export function StoreGroup({
  group,
  rates,
  onVisit,
}: {
  group: CartStoreGroup
  rates: CurrencySnapshot
  onVisit: () => void
}) {
  const { deliveryLocation, deliveryQuotes, isQuoting } = useCart()
  const fee = deliveryQuotes[group.store_id]
  return (
    <section>
      <div className="flex items-center gap-2">
        <StoreIcon className="size-4 shrink-0 text-accent" />
        <h3 className="min-w-0 flex-1 truncate font-bold uppercase">{group.store_name}</h3>
        <Button look="plain" size="small" className="-mr-4" onClick={onVisit}>
          Ir a tienda
        </Button>
      </div>
      <ul className="divide-y divide-line">
        {group.items.map((line) => (
          <Line key={line.signature} {...{ line, rates }} />
        ))}
      </ul>
      {deliveryLocation && !hasDeliveryLine(group) && (
        <div className="flex justify-between gap-3 border-t border-line pt-3 text-soft">
          <span className="min-w-0 truncate">Delivery {group.store_name}</span>
          <span>{isQuoting ? '...' : typeof fee === 'number' ? formatUsd(fee) : 'Error'}</span>
        </div>
      )}
    </section>
  )
}

function Line({ line, rates }: { line: CartLine; rates: CurrencySnapshot }) {
  const { updateQuantity, removeFromCart } = useCart()
  const { signature, name, quantity, modifiers, is_delivery } = line
  return (
    <li className="flex gap-3 py-3">
      <Avatar
        isSquare
        name={name}
        src={mediaUrlVersioned(line.image_url, line.product_id)}
        fallback={is_delivery ? '🚚' : undefined}
        className="size-14"
      />
      <div className="grid min-w-0 flex-1 grid-cols-[minmax(0,1fr)_auto] items-center gap-x-3 gap-y-2">
        <div className="self-start">
          <div className="font-semibold wrap-anywhere">{name}</div>
          {modifiers.length > 0 && (
            <div className="text-note text-soft">{modifiers.map((one) => one.name).join(', ')}</div>
          )}
        </div>
        <PriceDisplay
          amountUsdt={cartLineTotal(line)}
          rates={rates}
          displayCurrencies={line.store_display_currencies}
          className="self-start"
        />
        {is_delivery ? (
          <span />
        ) : (
          <Stepper
            label={name}
            count={quantity}
            onStep={(by) => updateQuantity(signature, by)}
            className="justify-self-start"
          />
        )}
        <IconButton
          isPlain
          label={`Quitar: ${name}`}
          icon={<Trash2 />}
          className="-mr-3 justify-self-end"
          onClick={() => removeFromCart(signature)}
        />
      </div>
    </li>
  )
}
