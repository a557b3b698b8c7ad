/*
 * Voids an invoice by posting a credit note with the reason that staff typed. If it is unclear
 * whether the request went through, the order's audit log can tell. Afterwards the reads of orders
 * and catalogues are refreshed, and staff hear which products are back on sale.
 */
import { asText } from '@/core/kept'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Write } from '@/core/writes/useWrite'
import { CATALOGUES } from '@/store/storeBySlug'
import { orderQueries, readsOfOrders } from './orderQueries'
import type { CreditNoteAnswer, Order } from './orderRecords'
import { tellBackOnSale } from './tellBackOnSale'

type Telling = Pick<
  Write<string, CreditNoteAnswer | undefined>,
  'success' | 'failure' | 'onSuccess'
>

/** Voids an invoice: `run(reason)`. */
export const useCreditNote = (
  storeId: WireId,
  { id, items }: Pick<Order, 'id'> & Partial<Pick<Order, 'items'>>,
  { onSuccess, ...telling }: Telling,
) =>
  useCheckedWrite({
    name: `credit-note:${id}`,
    input: asText,
    send: (reason: string) =>
      http.post<CreditNoteAnswer | undefined>(apiPath`/api/store/order/${id}/credit-note`, {
        reason,
        refund_mode: 'cash_adjustment',
      }),
    // An invoice is voided once, so any void in its log is this one.
    find: async (): Promise<CreditNoteAnswer | null> => {
      // Any object but null counts as found, so `{}` stands in for the answer that was lost.
      const log = await readNow(orderQueries.audit(id))
      return log.some(({ action }) => action === 'void') ? {} : null
    },
    // The buyer gets the Fires back, and the store its goods.
    movesMoney: true,
    refreshes: [...readsOfOrders(storeId), CATALOGUES],
    // The caller's `onSuccess` is taken out of `telling` above; otherwise the spread below would
    // replace this one and the stock notice would be lost.
    onSuccess: (answer, reason) => {
      onSuccess?.(answer, reason)
      tellBackOnSale(items)
    },
    ...telling,
  })
