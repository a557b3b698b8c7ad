import { useRef } from 'react'
import { http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { forgetKeptWork } from '@/core/writes/useKeptWork'
import { economyOf } from '@/store/orders/salesKey'
import type { Store } from '@/store/records'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import {
  detailsOf,
  paymentsPath,
  purchaseQueries,
  purchasesPath,
} from '@/store/stock/purchaseQueries'
import type {
  CreatedPurchase,
  NewPurchaseInvoice,
  NewPurchasePayment,
} from '@/store/stock/purchaseRecords'
import { isSameSum, totalOfItems } from '@/store/stock/purchaseSums'
import { storeQueries } from '@/store/storeQueries'
import { readsOfProducts } from '../productWrites'
import type { PurchaseDraft } from '../purchaseForm/draft'
import { suggestionsOf } from '../shopping/queries'

const readsOfPurchases = (storeId: WireId) =>
  [
    purchaseQueries.list(storeId).queryKey,
    detailsOf(storeId),
    inventoryQueries.ingredients(storeId).queryKey,
    suggestionsOf(storeId),
    economyOf(storeId),
  ] as const

interface FirstPayments {
  invoiceId: WireId
  payments: NewPurchasePayment[]
}

/**
 * Sends the payments typed with an invoice to a back end that didn't record them with it. The form is closed by
 * then, so payments that got lost are sent again without asking.
 */
function useFirstPayments(storeId: WireId) {
  const write = useCheckedWrite({
    name: `purchase-first-payments:${storeId}`,
    send: ({ invoiceId, payments }: FirstPayments) =>
      http.post<unknown>(paymentsPath(storeId, invoiceId), { payments }),
    // The invoice had no payments before, so any that are found are these.
    find: async ({ invoiceId }) => (await readNow(purchaseQueries.payments(storeId, invoiceId)))[0],
    onMissing: (cutOff): void => void write.run(cutOff),
    refreshes: readsOfPurchases(storeId),
    success: 'Pagos registrados',
    failure: 'La factura se creó, pero falló el registro de pagos',
  })
  return write
}

/** The name of a new purchase, for what the form keeps and for its sending. */
export const newPurchaseOf = (storeId: WireId) => `purchase:${storeId}`

/** Registers an invoice, then its payments. `onDone` runs even if only the payments failed. */
export function useSavePurchaseInvoice(store: Store, onDone: () => void) {
  const firstPayments = useFirstPayments(store.id)
  const follow = useRef<() => void>(null)

  const finish = async (answer: CreatedPurchase, { payments_draft }: NewPurchaseInvoice) => {
    const invoiceId = answer.invoice?.id ?? answer.invoice_id
    if (invoiceId && payments_draft.length > 0 && !answer.payments?.length) {
      await firstPayments.run({ invoiceId, payments: payments_draft })
    }
    onDone()
  }

  const purchase = useCheckedWrite({
    name: newPurchaseOf(store.id),
    send: async (body: NewPurchaseInvoice) =>
      (await http.post<CreatedPurchase | undefined>(purchasesPath(store.id), body)) ?? {},
    ...byNewRow({
      read: () => readNow(purchaseQueries.list(store.id)),
      fits: ({ invoice_number, total_cost_usdt }, body: NewPurchaseInvoice) =>
        (invoice_number || null) === body.invoice_number &&
        isSameSum(total_cost_usdt, totalOfItems(body.items)),
      answerOf: async ([invoice]): Promise<CreatedPurchase> => ({
        invoice,
        payments: await readNow(purchaseQueries.payments(store.id, invoice.id)),
      }),
    }),
    refreshes: [
      storeQueries.owner(store.slug).queryKey,
      ...readsOfProducts(store),
      ...readsOfPurchases(store.id),
    ],
    success: 'Compra registrada',
    failure: 'Error al registrar compra',
    onSuccess: (answer, body) => {
      forgetKeptWork<PurchaseDraft>(newPurchaseOf(store.id), ({ isNext }) => !isNext)
      follow.current?.()
      void finish(answer, body)
    },
  })
  return {
    ...purchase,
    /** `onStored` runs also when the outcome is found minutes later, on a bad connection. */
    run: (body: NewPurchaseInvoice, onStored: () => void) => {
      follow.current = onStored
      return purchase.run(body)
    },
    firstPayments,
    isRunning: purchase.isRunning || firstPayments.isRunning,
    /** Whether an earlier invoice or its payments still have an unknown outcome. */
    isUnsettled: purchase.open !== undefined || firstPayments.open !== undefined,
  }
}

export type PurchaseSaving = ReturnType<typeof useSavePurchaseInvoice>

export function useAddPurchasePayment(storeId: WireId, invoiceId: WireId, onPaid: () => void) {
  return useCheckedWrite({
    name: `purchase-payment:${invoiceId}`,
    send: (payment: NewPurchasePayment) => http.post(paymentsPath(storeId, invoiceId), payment),
    ...byNewRow({
      read: () => readNow(purchaseQueries.payments(storeId, invoiceId)),
      fits: ({ currency, amount_original, amount_usdt }, payment: NewPurchasePayment) =>
        (currency || 'usdt') === payment.currency &&
        toCents(amount_original ?? amount_usdt) === toCents(payment.amount_original),
    }),
    refreshes: readsOfPurchases(storeId),
    success: 'Pago registrado',
    failure: 'No se pudo registrar el pago',
    onSuccess: onPaid,
  })
}
