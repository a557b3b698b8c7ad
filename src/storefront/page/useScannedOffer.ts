import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation, useNavigate, useSearchParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { apiPath, http } from '@/core/net/http'
import { untilAnswered } from '@/core/net/queryClient'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { onePressOf } from '@/options/whatIsMissing'
import type { OgtOffer } from '@/store/orders/orderRecords'
import { forgetLastOffer, readLastOffer, rememberOffer } from '@/store/products/lastOfferScan'
import { tripOf } from '@/store/products/trips'
import type { Product } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import type { AddToCart } from '../ProductModal'
import { offerQuery } from '../queries'
import type { ProductDialog } from '../useProductDialog'

const SCAN_COUNTS_MS = 600_000
const SIGN_IN_MS = 10_000

/** The offer whose code or picture led the buyer here, until they take or refuse it. */
export function useScannedOffer(
  products: readonly Product[],
  addToCart: AddToCart,
  dialog: ProductDialog,
) {
  const [params, setParams] = useSearchParams()
  const { pathname, search, key: visit } = useLocation()
  const navigate = useNavigate()
  const offerId = params.get('offer_id') || params.get('offerId') || params.get('ogt_offer')
  const queryClient = useQueryClient()
  const { user } = useAuth()
  const [offer, setOffer] = useState<OgtOffer | null>(null)
  const [isOpen, setIsOpen] = useState(false)

  const lookUp = useEffectEvent(async (): Promise<OgtOffer | null> => {
    const short_code = params.get('short_code')
    if (offerId && short_code) {
      // With a short code in the address, the phone itself has opened the offer. It counts as scanned once.
      rememberOffer({ offer_id: offerId, scope: null, store_id: null, short_code })
      const others = new URLSearchParams(params)
      others.delete('short_code')
      setParams(others, { replace: true })
    }
    const scan = readLastOffer()
    const isFresh = Date.now() - toNumber(scan?.scanned_at) <= SCAN_COUNTS_MS
    if (!offerId || !scan?.scanned_at || !isFresh || !sameId(scan.offer_id, offerId)) return null
    // Asked once for each scan, until there is an answer: without it, the buyer pays the full price.
    const found = await queryClient
      .fetchQuery({ ...offerQuery(offerId, scan.scanned_at), retry: untilAnswered })
      .catch(() => undefined)
    // The answer may be late, and another code have been scanned by then.
    if (readLastOffer()?.scanned_at !== scan.scanned_at) return null
    if (found === null) {
      // An ended offer is said to be over, because its poster may still hang.
      forgetLastOffer()
      toast('Esa oferta ya terminó.')
    }
    return found ?? null
  })
  // Looked up at every visit: an offer that was refused can be scanned again, with the same address.
  useEffect(() => {
    void lookUp().then((found) => {
      if (!found) return
      setOffer(found)
      setIsOpen(true)
    })
  }, [visit])

  const close = () => {
    forgetLastOffer()
    setIsOpen(false)
  }

  const claim = useWrite({
    send: async ({ id, product_id }: OgtOffer) => {
      const { claim_id } = await http.post<{ claim_id?: WireId }>(
        apiPath`/api/gran-tarvo-offers/${id}/claim`,
      )
      if (!claim_id) throw new Error('No se pudo reclamar la oferta')
      const product = products.find((known) => sameId(known.id, product_id))
      if (!product) throw new Error('Producto de oferta no encontrado en esta tienda')
      return { claim_id, product }
    },
    refreshes: { nothingBecause: 'the claim lives in the cart' },
    failure: 'Error al aplicar oferta',
    onSuccess: ({ claim_id, product }, { id, modifiers, ...terms }) => {
      const quantity = toNumber(terms.quantity) || 1
      const ogt = {
        offer_id: id,
        claim_id,
        quantity,
        unit_price_override_usdt: terms.price_override_usdt,
        discount_percent: terms.discount_percent,
      }
      close()
      const { options, asked } = onePressOf(product)
      if (asked || tripOf(product)) {
        dialog.open(product, quantity)
        dialog.change({ offer: ogt })
        return
      }
      const named = Array.isArray(modifiers) ? modifiers.filter(Boolean) : []
      const chosen = named.length > 0 ? named : options
      addToCart({ product, quantity, modifiers: chosen, extra: { ogt } })
    },
  })

  const accept = () => {
    if (!offer?.id) return
    if (user) return void claim.run(offer)
    const signIn = () =>
      void navigate(paths.login(pathname + search, params.get('ref') ?? undefined))
    toast.error('Inicia sesión para usar la oferta', {
      duration: SIGN_IN_MS,
      action: { label: 'Entrar', onClick: signIn },
    })
  }
  return { offer, isOpen, close, accept, isClaiming: claim.isRunning }
}
