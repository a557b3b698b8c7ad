import { useQueryClient } from '@tanstack/react-query'
import { useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import type { Store } from '@/store/records'
import { storeBySlugQuery } from '@/store/storeBySlug'
import { atTodaysPrices, type PriceChange } from '../sale/cart'
import type { Counter } from '../sale/sale'

/** How long a press on "Confirmar Pago" still waits for prices that are on their way. */
const PATIENCE_MS = 2000

/** Reads the catalogue beside the payment, so that a till that stands open sells at today's prices. */
export function useTodaysPrices({ slug }: Store, counter: Counter) {
  const queryClient = useQueryClient()
  const [told, setTold] = useState<{ saleKey: string; changes: PriceChange[] }>()
  const reading = useRef<Promise<void>>(null)

  return {
    /** What became dearer or cheaper in a sale since it was rung up. */
    changesIn: (saleKey: string) => (told?.saleKey === saleKey ? told.changes : []),
    read() {
      const catalogue = { ...storeBySlugQuery(slug, { pos: true }), staleTime: 0, retry: false }
      const mine = queryClient.fetchQuery(catalogue).then(
        ({ products }) => {
          // What has been charged by now stays as it was charged.
          if (reading.current !== mine) return
          const { saleKey, cart, account } = counter.sale()
          const current = atTodaysPrices(cart, account.lines, products)
          counter.change({ cart: current.cart })
          setTold((before) => ({
            saleKey,
            changes: [...(before?.saleKey === saleKey ? before.changes : []), ...current.changes],
          }))
        },
        (error: unknown) => logFailure('Precios de hoy:', error),
      )
      reading.current = mine
    },
    /** Before the charge: the prices have come, or no longer matter. */
    async settle() {
      await Promise.race([reading.current, new Promise((go) => setTimeout(go, PATIENCE_MS))])
      reading.current = null
    },
  }
}
