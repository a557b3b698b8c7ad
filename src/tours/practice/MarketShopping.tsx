/*
 * Holds the first half of the market practice, from the list of stores through the product to the
 * cart, and the props and back button that the checkout screens share. The order lives with the
 * owner: choosing a store fills it, the product screen edits its option and quantity, and the cart
 * only reads it. The screens don't know each other and name the next phase through `onGo`.
 */
import { ArrowLeft, Search, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { formatUsd } from '@/core/format'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { NumberField } from '@/ui/fields/NumberField'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import { IconButton } from '@/ui/IconButton'
import { List, ListRow } from '@/ui/lists/List'
import type { MarketPhase } from '../records'
import { type DemoOrder, findStores, optionLabel, orderFrom, totalsOf } from './marketPractice'
import { PanelTitle, PracticePanel } from './PracticePanel'

/**
 * The contract of all the market screens. They take the same props even where they use only some,
 * so the owner can treat them alike.
 */
export interface MarketScreenProps {
  order: DemoOrder
  /**
   * Takes only the fields that change, such as `{ quantity: 2 }`, and the rest of the order must
   * stay as it is.
   */
  onChange: (changes: Partial<DemoOrder>) => void
  onGo: (phase: MarketPhase) => void
  /**
   * Ends the practice. The close buttons call it as well as the timer of the success screen, so it
   * doesn't mean that an order was finished.
   */
  onComplete: () => void
}

/**
 * Doesn't know where it leads: the caller gives both the step back and the label that names it.
 */
export const BackButton = ({ onClick, children }: { onClick: () => void; children: ReactNode }) => (
  <Button look="quiet" icon={<ArrowLeft />} className="mr-auto" onClick={onClick}>
    {children}
  </Button>
)

export function BrowseScreen({ onChange, onGo, onComplete }: MarketScreenProps) {
  // Kept here and not in the order, so the text lasts only as long as this screen is mounted.
  const [search, setSearch] = useState('')
  // Runs again at each keystroke, without a delay. When nothing matches, the empty state stands in
  // place of the cards.
  const stores = findStores(search)
  return (
    <PracticePanel
      label="Comprar en el Mercado"
      header={
        <>
          <span className="mr-auto">
            <Badge tone="accent">Simulación guiada</Badge>
          </span>
          <IconButton label="Cerrar" icon={<X />} onClick={onComplete} />
        </>
      }
    >
      <div>
        <PanelTitle>Comprar en el Mercado</PanelTitle>
        <p className="mt-1 text-soft">
          Busca una tienda, revisa productos y arma tu pedido como si estuvieras comprando de
          verdad.
        </p>
      </div>
      <TextField
        label="Buscar"
        isLabelHidden
        type="search"
        start={<Search />}
        placeholder="Ej: hamburguesa, pizza, víveres..."
        value={search}
        onChange={setSearch}
      />
      {stores.length === 0 && <EmptyState title="Ninguna tienda coincide con tu búsqueda" />}
      {stores.map((store) => {
        // Relies on each store having at least one product, because the card shows the picture,
        // name and price of the first one.
        const first = store.products[0]!
        return (
          <button
            key={store.id}
            type="button"
            onClick={() => {
              // The order is filled before the phase changes, because the product screen reads its
              // store and product from it right away.
              onChange(orderFrom(store))
              onGo('product')
            }}
            className={`grid grid-cols-[1fr_auto] gap-x-3 rounded-card border border-line bg-raised bg-linear-to-br to-transparent p-4 text-left ${store.accent}`}
          >
            <strong className="text-section">{store.name}</strong>
            <Badge>{store.eta}</Badge>
            <span className="text-note text-soft">{store.category}</span>
            <span className="col-span-2 mt-3 flex items-center gap-3">
              <span className="text-[2rem] leading-none">{first.image}</span>
              <span>
                <span className="block font-semibold">{first.name}</span>
                <span className="text-note text-soft">Desde {formatUsd(first.price)}</span>
              </span>
            </span>
          </button>
        )
      })}
    </PracticePanel>
  )
}

/**
 * Edits go straight into the order, so the button to the cart only changes the phase and has
 * nothing to save. Going back and forth between the two keeps the option and quantity.
 */
export function ProductScreen({ order, onChange, onGo, onComplete }: MarketScreenProps) {
  // A product without modifiers still gets one button, made from the option that the order already
  // has. It shows as pressed, so the group is never empty and pressing it changes nothing.
  const { store, product } = order
  return (
    <PracticePanel
      label={product.name}
      header={
        <>
          <BackButton onClick={() => onGo('browse')}>Volver</BackButton>
          <IconButton label="Cerrar" icon={<X />} onClick={onComplete} />
        </>
      }
    >
      <div className="flex items-start gap-4">
        <span className="text-[3.5rem] leading-none">{product.image}</span>
        <div className="min-w-0">
          <Badge>{store.name}</Badge>
          <h2 className="mt-2 text-section">{product.name}</h2>
          <p className="text-soft">{product.description}</p>
          <strong className="text-section">{formatUsd(product.price)}</strong>
        </div>
      </div>
      <fieldset className="grid gap-2">
        <legend className="mb-2 text-note font-medium text-soft">Personaliza tu pedido</legend>
        <div className="flex flex-wrap gap-2">
          {(product.modifiers.length > 0 ? product.modifiers : [order.option]).map((option) => (
            <Button
              key={option}
              look={option === order.option ? 'main' : 'quiet'}
              aria-pressed={option === order.option}

              onClick={() => onChange({ option })}
            >
              {optionLabel(option)}
            </Button>
          ))}
        </div>
      </fieldset>
      <NumberField
        label="Cantidad"
        min={1}
        value={order.quantity}
        onChange={(quantity) => onChange({ quantity })}
      />
      <Button onClick={() => onGo('cart')}>Agregar al carrito</Button>
    </PracticePanel>
  )
}

/**
 * Shows the order without a way to edit it. To change the option or the quantity the user goes
 * back to the product.
 */
export function CartScreen({ order, onGo }: MarketScreenProps) {
  const { store, product, option, quantity } = order
  // `totalsOf` also serves the payment screen, so both show the same sums for the same order. The
  // row shows the subtotal with its factors under it, such as 2 x the price, and the delivery fee
  // has a line of its own.
  const { subtotal, total } = totalsOf(order)
  return (
    <PracticePanel
      label="Carrito"
      header={
        <>
          <BackButton onClick={() => onGo('product')}>Producto</BackButton>
          <Badge tone="good">Carrito listo</Badge>
        </>
      }
    >
      <List>
        <ListRow
          icon={product.image}
          title={product.name}
          note={optionLabel(option)}
          end={formatUsd(subtotal)}
          endNote={`${quantity} x ${formatUsd(product.price)}`}
        />
      </List>
      <Figures
        figures={[
          { label: 'Subtotal', value: formatUsd(subtotal) },
          { label: 'Delivery estimado', value: formatUsd(store.deliveryFee) },
          { label: 'Total', value: formatUsd(total), isTotal: true },
        ]}
      />
      <Button onClick={() => onGo('delivery')}>Continuar con delivery</Button>
    </PracticePanel>
  )
}
