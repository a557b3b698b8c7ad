import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { untilAnswered } from '@/core/net/queryClient'
import { readAhead } from '@/core/net/readAhead'
import type { WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import { backOnSale } from '@/store/stock/stock'
import { toast } from '@/ui/overlays/toast'
import type { Order } from './orderRecords'

const READING_MS = 10_000

/** Gives an empty list for a product that was deleted since. */
const readProduct = async (id: WireId) => {
  const path = apiPath`/api/store/product/${id}`
  const product = await readAhead({
    queryKey: ['product-back-on-sale', id],
    queryFn: () => http.get<Product>(path, { __suppress403Toast: true }),
    staleTime: 0,
    retry: untilAnswered,
  })
  return product ?? []
}

/**
 * Tells staff which sold-out products a cancelled order has put back on sale. All its goods return to the
 * stock, even those that broke or never were there, and the next buyer would pay for them.
 */
export function tellBackOnSale(items: Order['items'] = []): void {
  const tell = async () => {
    const ids = new Set(items.map(({ product_id }) => product_id))
    const products = (await Promise.all([...ids].map(readProduct))).flat()
    const names = backOnSale(products, items).join(', ')
    const said = `Vuelve a la venta: ${names}. Si ya no hay, pon su stock en 0.`
    if (names) toast(said, { duration: READING_MS })
  }
  tell().catch((error: unknown) => logFailure('Back on sale:', error))
}
