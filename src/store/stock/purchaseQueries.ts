/*
 * Builds the paths and React Query options for a store's suppliers, purchase invoices and
 * payments. The paths are exported beside the queries and build on each other: the payments path
 * extends the purchases path. Lists pass through `listOf`, and a single invoice is put into a
 * fixed shape. The keys of an invoice and of its payments both begin with `detailsOf`, so
 * invalidating that prefix reaches both.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { listOf, type WireId } from '@/core/wire'
import type {
  PurchaseInvoice,
  PurchaseInvoiceDetail,
  PurchasePayment,
  Supplier,
} from './purchaseRecords'

export const suppliersPath = (storeId: WireId) => apiPath`/api/store/${storeId}/suppliers`
export const purchasesPath = (storeId: WireId) => apiPath`/api/store/${storeId}/inventory/purchases`
export const paymentsPath = (storeId: WireId, invoiceId: WireId) =>
  purchasesPath(storeId) + apiPath`/${invoiceId}/payments`

/** The key of single invoices with their payments. */
export const detailsOf = (storeId: WireId) => sharedKey('store-purchase', storeId)

/** A store's suppliers, its purchases and what it has paid for them. */
export const purchaseQueries = {
  suppliers: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-suppliers', storeId],
      queryFn: ({ signal }) =>
        http.get<Supplier[]>(suppliersPath(storeId), { signal }).then(listOf),
    }),

  list: (storeId: WireId) =>
    queryOptions({
      queryKey: ['store-purchases', storeId],
      queryFn: ({ signal }) =>
        http
          .get<PurchaseInvoice[]>(purchasesPath(storeId), { signal, isPolled: true })
          .then(listOf),
    }),

  detail: (storeId: WireId, invoiceId: WireId) =>
    queryOptions({
      queryKey: [...detailsOf(storeId), invoiceId],
      queryFn: async ({ signal }): Promise<PurchaseInvoiceDetail> => {
        const answer = await http.get<Partial<PurchaseInvoiceDetail> | undefined>(
          purchasesPath(storeId) + apiPath`/${invoiceId}`,
          { signal },
        )
        // Even without an answer `invoice` is an object, so a reader can take its fields
        // unchecked, though each may be undefined.
        return { invoice: answer?.invoice ?? {}, items: listOf(answer?.items) }
      },
      // A colleague may have entered a payment meanwhile.
      staleTime: 0,
    }),

  // The key extends that of the same invoice's `detail`. Invalidating the shorter key matches by
  // prefix and refreshes the payments too, while invalidating this one leaves the detail alone.
  payments: (storeId: WireId, invoiceId: WireId) =>
    queryOptions({
      queryKey: [...detailsOf(storeId), invoiceId, 'payments'],
      queryFn: ({ signal }) =>
        http
          .get<{ payments?: PurchasePayment[] } | undefined>(paymentsPath(storeId, invoiceId), {
            signal,
          })
          .then((answer) => listOf(answer?.payments)),
      staleTime: 0,
    }),
}
