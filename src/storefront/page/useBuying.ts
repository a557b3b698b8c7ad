/*
 * Gives the product page its function for adding to the cart. A signed-in user's choice goes to
 * the cart with this store attached; anybody else is asked whether to sign in, and on agreeing
 * goes to the login with the product's address to return to.
 */
import { useNavigate, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { readLoginNote } from '@/core/session/loginNote'
import { useAuth } from '@/core/session/session'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { useCart } from '../CartProvider'
import { SIGN_IN_TO_BUY } from '../globalCart/cartStore'
import type { AddToCart } from '../ProductModal'

/** Anybody can look, but buying needs an account. After signing in, a visitor is back at the product. */
export function useBuying({ id, name, slug }: Store): AddToCart {
  const { user } = useAuth()
  const { addToCart } = useCart()
  const navigate = useNavigate()
  const [params] = useSearchParams()

  const offerSignIn = (productId: string) => {
    const note = readLoginNote()
    // A note about a deleted account doesn't count as an expired session, so that visitor gets the
    // same question as one without a note.
    const hasExpired = note !== null && !note.isDeleted
    const isWanted = window.confirm(
      hasExpired
        ? 'Tu sesión venció. ¿Deseas entrar de nuevo para comprar este producto?'
        : 'Debes estar registrado para comprar este producto. ¿Deseas iniciar sesión o registrarte ahora?',
    )
    if (!isWanted) return
    const ref = params.get('ref')?.trim()
    if (!hasExpired) toast.error(SIGN_IN_TO_BUY)
    // The referrer goes in twice: within the return address and to the login itself.
    void navigate(paths.login(paths.storeProduct(slug, productId, ref), ref))
  }

  return (choice) => {
    if (user) addToCart({ ...choice, store: { id, name, slug } })
    else offerSignIn(String(choice.product.id))
    // False means nothing was added, whether or not the visitor agreed to sign in.
    return Boolean(user)
  }
}
