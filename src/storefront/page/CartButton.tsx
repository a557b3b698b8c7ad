/*
 * Shows a docked button with the cart's item count, and reports a press to its parent, which owns
 * the open state.
 */
import { ShoppingBag } from 'lucide-react'
import { buttonClass } from '@/ui/Button'
import { Docked } from '@/ui/Dock'
import { useCart } from '../CartProvider'

/** Opens the cart. It stays under the thumb as soon as there is something in it. */
export function CartButton({ isOpen, onPress }: { isOpen: boolean; onPress: () => void }) {
  const { cart, totalItems } = useCart()
  // Emptiness is judged by the cart's lines, not by `totalItems`, which serves just the label and
  // the round counter.
  if (cart.length === 0) return null
  return (
    <Docked at="middle">
      <button
        type="button"
        title="Ver mi pedido"
        aria-label={`Abrir carrito (${totalItems})`}
        aria-expanded={isOpen}
        onClick={onPress}
        className={buttonClass()}
      >
        <ShoppingBag />
        Ver mi pedido
        <span className="grid h-6 min-w-6 place-items-center rounded-full bg-on-accent px-1.5 text-note font-bold text-accent">
          {totalItems}
        </span>
      </button>
    </Docked>
  )
}
