import { useEffect, useRef } from 'react'
import { showFailure } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { Dashboard } from '@/store/dashboard'
import type { Product } from '@/store/records'
import { useProductLists } from '../productWrites'

const isComplete = ({ description, modifiers }: Product) =>
  Boolean(description?.trim()) && Array.isArray(modifiers)

/** Opens the editor on a product. A short record is read in full first, as saving it would erase the rest. */
export function useEditProduct({ store, dialogs }: Dashboard, failure = 'Error cargando producto') {
  const lists = useProductLists(store)
  const wanted = useRef<Product>(null)
  // Once an editor has opened, a late answer to an earlier press must not replace it.
  const opened = dialogs.last.productEditor?.round
  useEffect(() => void (wanted.current = null), [opened])

  const open = (product: Product) => dialogs.open('productEditor', { mode: 'edit', product })
  return (product: Product): void => {
    wanted.current = product
    if (isComplete(product)) return open(product)
    http.get<Product>(apiPath`/api/store/product/${product.id}`).then(
      (whole) => {
        lists.merge(whole)
        if (wanted.current === product) open(whole)
      },
      (error: unknown) => showFailure(error, failure),
    )
  }
}
