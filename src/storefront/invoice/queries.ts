import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/http'
import type { WireId } from '@/core/wire'
import type { Invoice } from '@/store/orderRecords'

/** The invoice with this number of a store; null when the answer holds none. */
export const invoiceQuery = (storeId: WireId | undefined, invoiceNumber: string) =>
  queryOptions({
    queryKey: ['storefront-invoice', storeId, invoiceNumber],
    enabled: Boolean(storeId && invoiceNumber),
    queryFn: async ({ signal }) => {
      const path = apiPath`/api/store/order/${storeId!}/invoice/${invoiceNumber}`
      return (await http.get<{ order?: Invoice } | undefined>(path, { signal }))?.order ?? null
    },
  })
