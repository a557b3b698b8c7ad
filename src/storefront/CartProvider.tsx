import { useQueries } from '@tanstack/react-query'
import { createContext, type ReactNode, useContext, useState, useSyncExternalStore } from 'react'
import { toast } from '@/ui/toast'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session'
import type { WireId } from '@/core/wire'
import type { Product, ProductModifier } from '@/store/records'
import { useSettled } from '@/core/useSettled'
import {
  addLine,
  type CartStore,
  changeQuantity,
  groupByStore,
  hasDeliveryLine,
  isOfStore,
} from './cartLines'
import { changeCart, readCart, subscribeToCarts, VISITOR } from './cartStore'
import { sumOfLines } from '@/store/prices'
import { deliveryQuoteQuery } from './queries'
import type {
  AppointmentHold,
  CartLine,
  CartStoreGroup,
  DeliveryLocation,
  DocFormEntry,
  LineExtra,
} from '@/store/cartRecords'

interface Cart {
  cart: CartLine[]
  itemsByStore: CartStoreGroup[]
  totalItems: number
  /** All lines, and the delivery of every store that was quoted. */
  globalTotal: number
  deliveryLocation: DeliveryLocation | null
  /** The delivery fee by store; null where the quote failed. */
  deliveryQuotes: Record<string, number | null>
  isQuoting: boolean
  setDeliveryLocation: (location: DeliveryLocation | null) => void
  addToCart: (
    product: Product,
    quantity: number,
    modifiers?: ProductModifier[],
    store?: CartStore,
    docForms?: DocFormEntry[],
    appointment?: AppointmentHold | null,
    extra?: LineExtra | null,
  ) => void
  removeFromCart: (signature: string) => void
  updateQuantity: (signature: string, delta: number) => void
  clearCart: () => void
  clearStoreItems: (storeId: WireId) => void
  setCart: (next: CartLine[] | ((lines: CartLine[]) => CartLine[])) => void
}

const CartContext = createContext<Cart | null>(null)

export function useCart(): Cart {
  const cart = useContext(CartContext)
  if (!cart) throw new Error('useCart must be used within a CartProvider')
  return cart
}

/** The delivery fee of each store in the cart, for the place that was given last. */
function useDeliveryQuotes(location: DeliveryLocation | null, groups: CartStoreGroup[]) {
  const settled = useSettled(location, 600)
  const quoted = groups.filter((group) => !hasDeliveryLine(group))
  return useQueries({
    queries: settled
      ? quoted.map(({ store_id, subtotal }) => deliveryQuoteQuery(store_id, subtotal, settled))
      : [],
    combine: (results) => ({
      isQuoting: results.some(({ isFetching }) => isFetching),
      deliveryQuotes: Object.fromEntries(
        results.flatMap(({ data, isError }, index) =>
          data || isError
            ? [[quoted[index]?.store_id ?? '', data ? toNumber(data.fee_usdt) : null]]
            : [],
        ),
      ) as Record<string, number | null>,
    }),
  })
}

/** Holds the cart of whoever is signed in, over all stores; visitors have one of their own. */
export function CartProvider({ children }: { children: ReactNode }) {
  const { user } = useAuth()
  const owner = user?.id ?? VISITOR
  const cart = useSyncExternalStore(subscribeToCarts, () => readCart(owner))
  const [deliveryLocation, setDeliveryLocation] = useState<DeliveryLocation | null>(null)
  const itemsByStore = groupByStore(cart)
  const { deliveryQuotes, isQuoting } = useDeliveryQuotes(deliveryLocation, itemsByStore)
  const change = (apply: (lines: CartLine[]) => CartLine[]) => changeCart(owner, apply)

  const addToCart: Cart['addToCart'] = (
    product,
    quantity,
    modifiers = [],
    store = {},
    docForms = [],
    appointment = null,
    extra = null,
  ) => {
    change((lines) => {
      const added = addLine(lines, {
        product,
        quantity,
        // Callers without options may hand over an empty record.
        modifiers: Array.isArray(modifiers) ? modifiers.filter(Boolean) : [],
        store,
        docForms: Array.isArray(docForms) ? docForms : [],
        appointment,
        extra,
      })
      toast.success(`${added.merged ? 'Actualizado' : 'Agregado'}: ${product.name}`)
      return added.lines
    })
  }

  return (
    <CartContext
      value={{
        cart,
        itemsByStore,
        totalItems: cart.reduce((sum, line) => sum + toNumber(line.quantity), 0),
        globalTotal:
          sumOfLines(cart) +
          Object.values(deliveryQuotes).reduce<number>((sum, fee) => sum + (fee ?? 0), 0),
        deliveryLocation,
        deliveryQuotes,
        isQuoting,
        setDeliveryLocation,
        addToCart,
        removeFromCart: (signature) =>
          change((lines) => lines.filter((line) => line.signature !== signature)),
        updateQuantity: (signature, delta) =>
          change((lines) => changeQuantity(lines, signature, delta)),
        clearCart: () => change(() => []),
        clearStoreItems: (storeId) =>
          change((lines) => lines.filter((line) => !isOfStore(storeId)(line))),
        setCart: (next) => change(typeof next === 'function' ? next : () => next),
      }}
    >
      {children}
    </CartContext>
  )
}
