import { useRef } from 'react'
import { isOutcomeUnknown } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import { sameId } from '@/core/wire'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Product, Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { toast } from '@/ui/overlays/toast'
import { useFollowingPrices } from '../editor/useFollowingPrices'
import { byNewProducts, readsOfProducts } from '../productWrites'
import type { ImportAnswer, ProductImport } from '../records'

const IMPORT_TOAST_MS = 5000

function namedIn({ products }: ProductImport) {
  const names = new Set(products.map(({ name }) => name))
  return ({ name }: Product) => names.has(name)
}

/** How many products an import creates: rows that share a code become one. */
const newIn = ({ products }: ProductImport): number =>
  new Set(products.flatMap((row) => (!row.id && row.name ? row.sku || row : []))).size

/** Sends an import. Repeating one would create rows without id and SKU twice, but updates can be repeated. */
export function useImportProducts(store: Store, onImported: () => void) {
  const seen = useRef(0)
  // The products before the first try: if its answer got lost, it may have changed their prices already.
  const asBefore = useRef<readonly Product[]>(null)
  const offerNewPrices = useFollowingPrices(store)
  const made = byNewProducts(store, namedIn, (all) => all.length)
  const write = useCheckedWrite({
    name: `product-import:${store.id}`,
    send: async (body: ProductImport) => {
      const answer = await http.post<ImportAnswer | undefined>(
        apiPath`/api/store/${store.id}/products/bulk`,
        body,
      )
      const { created = 0, updated = 0, ignored = 0 } = answer?.stats ?? {}
      return `${created} creados, ${updated} actualizados, ${ignored} ignorados`
    },
    before: made.before,
    find: async (body, before) => {
      const [count, all] = [await made.find(body, before), newIn(body)]
      if (count === null || count >= all) return count && `${count} creados`
      // An import of hundreds takes a while. A count that still grows isn't the final one.
      const isGrowing = count !== seen.current
      seen.current = count
      if (isGrowing)
        throw new Error(`La importación sigue: van ${count} de ${all}. Espera un momento.`)
      return `${count} de ${all} creados`
    },
    // An import also creates the categories that it names.
    refreshes: [storeQueries.owner(store.slug).queryKey, ...readsOfProducts(store)],
    failure: 'Error en la importación masiva',
    onFailure: (error) => {
      if (!isOutcomeUnknown(error)) asBefore.current = null
    },
    // Runs also when the outcome is found minutes later, on a bad connection.
    onSuccess: (counts, { products, strategy }) => {
      toast.success(`Importación completada: ${counts}.`, { duration: IMPORT_TOAST_MS })
      onImported()
      const before = asBefore.current ?? []
      asBefore.current = null
      if (strategy === 'ignore') return
      const changes = products.flatMap(({ id, price_usdt: price, price_fires: fires }) => {
        const known = id && before.find((one) => sameId(one.id, id))
        return known && price !== undefined ? { before: known, price, fires } : []
      })
      offerNewPrices(changes, before)
    },
  })
  return {
    ...write,
    /** `listed` are the products as they are before the import. */
    run: (body: ProductImport, listed: readonly Product[]) => {
      asBefore.current ??= listed
      return write.run(body)
    },
  }
}
