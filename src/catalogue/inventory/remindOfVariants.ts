import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { isCountedByVariants } from './quantities'

const REMINDER_MS = 10_000

/**
 * Reminds staff of the variants after a batch or a loss has changed a product's own stock. If the product is
 * counted by variants, only their stock can be sold.
 */
export function remindOfVariants(id: WireId, whatToDo: string): void {
  const remind = async () => {
    const product = await http.get<Product>(apiPath`/api/store/product/${id}`)
    if (!isCountedByVariants(product)) return
    toast(`${product.name} se cuenta por variantes. ${whatToDo}`, { duration: REMINDER_MS })
  }
  remind().catch((error: unknown) => logFailure('Variantes:', error))
}
