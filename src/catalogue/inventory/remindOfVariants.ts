import { logFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import type { Product } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { isCountedByVariants } from './quantities'

const REMINDER_MS = 10_000

/**
 * After a change of a product's own stock: of one that is counted by variants only theirs can be
 * sold, and neither a batch nor a loss names any.
 */
export function remindOfVariants(id: WireId, whatToDo: string): void {
  const remind = async () => {
    const product = await http.get<Product>(apiPath`/api/store/product/${id}`)
    if (!isCountedByVariants(product)) return
    toast(`${product.name} se cuenta por variantes. ${whatToDo}`, { duration: REMINDER_MS })
  }
  remind().catch((error: unknown) => logFailure('Variantes:', error))
}
