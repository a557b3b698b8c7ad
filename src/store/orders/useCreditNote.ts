import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import type { Write } from '@/core/writes/useWrite'
import { CATALOGUES } from '@/store/storeBySlug'
import { orderQueries, readsOfOrders } from './orderQueries'
import type { CreditNoteAnswer } from './orderRecords'

type Telling = Pick<
  Write<string, CreditNoteAnswer | undefined>,
  'success' | 'failure' | 'onSuccess'
>

/** Voids an invoice: `run(reason)`. */
export const useCreditNote = (storeId: WireId, orderId: WireId, telling: Telling) =>
  useCheckedWrite({
    name: `credit-note:${orderId}`,
    send: (reason: string) =>
      http.post<CreditNoteAnswer | undefined>(apiPath`/api/store/order/${orderId}/credit-note`, {
        reason,
        refund_mode: 'cash_adjustment',
      }),
    // An invoice is voided once, so any void in its log is this one.
    before: async () => null,
    find: async (): Promise<CreditNoteAnswer | null> => {
      const log = await readNow(orderQueries.audit(orderId))
      return log.some(({ action }) => action === 'void') ? {} : null
    },
    // The buyer gets the Fires back, and the store its goods.
    movesMoney: true,
    refreshes: [...readsOfOrders(storeId), CATALOGUES],
    ...telling,
  })
