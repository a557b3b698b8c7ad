import { createContext, type ReactNode, useContext } from 'react'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session'
import { readStoredJson } from '@/core/storage'

interface Cart {
  /** How many things the user's cart holds, over all stores. */
  totalItems: number
}

const CartContext = createContext<Cart | null>(null)

export function useCart(): Cart {
  const cart = useContext(CartContext)
  if (!cart) throw new Error('useCart must be used within a CartProvider')
  return cart
}

/** Holds the cart of whoever is signed in; visitors have one of their own. */
export function CartProvider({ children }: { children: ReactNode }) {
  const { user } = useAuth()
  const stored = readStoredJson<{ quantity?: number }[]>(
    `tq_global_store_cart_v1:${user?.id ?? 'anon'}`,
  )
  const lines = Array.isArray(stored) ? stored : []
  const totalItems = lines.reduce((sum, line) => sum + toNumber(line?.quantity), 0)
  return <CartContext value={{ totalItems }}>{children}</CartContext>
}
