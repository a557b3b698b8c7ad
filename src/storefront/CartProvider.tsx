import {
  createContext,
  type Dispatch,
  type ReactNode,
  type SetStateAction,
  useContext,
  useState,
  useSyncExternalStore,
} from 'react'
import { toNumber } from '@/core/numbers'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { tabUserId } from '@/core/session/storedSession'
import { useKeeperId } from '@/core/session/useSessionRenewal'
import type { WireId } from '@/core/wire'
import { forgetUnusedHold, keepUnusedHold } from '@/options/unusedHold'
import type { CartLine, CartStoreGroup } from '@/store/orders/cartRecords'
import { toast } from '@/ui/overlays/toast'
import { keepPlaces, NO_PLACES, type Places, readPlaces } from './checkout/keptPlaces'
import {
  addLine,
  type CartAddition,
  changeQuantity,
  groupByStore,
  isHardToReplace,
  isOfStore,
  putBack,
} from './globalCart/cartLines'
import { changeCart, readCart, subscribeToCarts, VISITOR } from './globalCart/cartStore'

interface Cart {
  cart: CartLine[]
  itemsByStore: CartStoreGroup[]
  totalItems: number
  places: Places
  setPlaces: Dispatch<SetStateAction<Places>>
  addToCart: (addition: CartAddition) => void
  removeFromCart: (signature: string) => void
  updateQuantity: (signature: string, delta: number) => void
  clearCart: () => void
  clearStoreItems: (storeId: WireId) => void
  setCart: (next: CartLine[] | ((lines: CartLine[]) => CartLine[])) => void
}

const LONG_MS = 8000
const NO_ROOM = 'Tu carrito no cabe en este dispositivo: paga antes de cerrar la página.'

const CartContext = createContext<Cart | null>(null)

export function useCart(): Cart {
  const cart = useContext(CartContext)
  if (!cart) throw new Error('useCart must be used within a CartProvider')
  return cart
}

/** Holds the cart of the signed-in user, over all stores. Visitors have a cart of their own. */
export function CartProvider({ children }: { children: ReactNode }) {
  const owner = useKeeperId() ?? VISITOR
  const cart = useSyncExternalStore(subscribeToCarts, () => readCart(owner))
  const [places, setPlaces] = useState(readPlaces)
  const [placesOwner, setPlacesOwner] = useState(owner)
  if (placesOwner !== owner) {
    setPlacesOwner(owner)
    // A visitor who signs in keeps their address. Nobody else gets it.
    if (placesOwner !== VISITOR || places === NO_PLACES) setPlaces(readPlaces)
  }
  // Kept at every change: when accounts are switched, the next user's session begins before
  // this component hears of it.
  useKeepOnLeaving(() => {
    // After a sign-out the address isn't kept: the next user must not get it.
    if (owner === (tabUserId() ?? VISITOR)) keepPlaces(places)
  }, places)
  const change = (apply: (lines: CartLine[]) => CartLine[]) => changeCart(owner, apply)

  const updateQuantity = (signature: string, delta: number) => {
    const line = cart.find((one) => one.signature === signature)
    const left = changeQuantity(cart, signature, delta)
    const gone = cart.filter((one) => !left.some((kept) => kept.signature === one.signature))
    // A removed appointment is still reserved, so it is remembered for its buyer. Variants share
    // one appointment.
    const hour = line?.appointment
    if (hour && !left.some(({ appointment }) => appointment?.hold_id === hour.hold_id)) {
      keepUnusedHold(hour, line.product_id)
    }
    offerBack(gone)
    change((lines) => changeQuantity(lines, signature, delta))
  }

  /** Offers to undo when a line was removed that takes long to enter again, or had a special price. */
  const offerBack = (gone: CartLine[]) => {
    const missed = gone.find(isHardToReplace)
    if (!missed) return
    const undo = () => {
      for (const { appointment } of gone) if (appointment) forgetUnusedHold(appointment.hold_id)
      change((lines) => putBack(lines, gone))
    }
    toast(`Quitado: ${missed.name}`, {
      // The id is the line's, because two shirts have one name and each can come back.
      id: missed.signature,
      duration: LONG_MS,
      action: { label: 'Deshacer', onClick: undo },
    })
  }

  const addToCart = (addition: CartAddition) => {
    if (addition.appointment) forgetUnusedHold(addition.appointment.hold_id)
    const isKept = change((lines) => {
      const added = addLine(lines, addition)
      const { notice, product } = addition
      const news = notice ?? `${added.merged ? 'Actualizado' : 'Agregado'}: ${product.name}`
      // One toast at a time: several pile up over the search.
      toast.success(news, { id: 'into-cart' })
      return added.lines
    })
    if (!isKept) toast.error(NO_ROOM, { duration: LONG_MS })
  }

  return (
    <CartContext
      value={{
        cart,
        itemsByStore: groupByStore(cart),
        totalItems: cart.reduce((sum, line) => sum + toNumber(line.quantity), 0),
        places,
        setPlaces,
        addToCart,
        removeFromCart: (signature) => updateQuantity(signature, -Infinity),
        updateQuantity,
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
