import { isOutcomeUnknown } from '@/core/failures'
import { http } from '@/core/http'
import { toCents } from '@/core/numbers'
import { readNow, useCheckedWrite } from '@/core/useCheckedWrite'
import { useWrite } from '@/core/useWrite'
import type { WireId } from '@/core/wire'
import { inventoryQueries } from '@/store/inventoryQueries'
import { paymentsPath, purchaseQueries, purchasesPath } from '@/store/purchaseQueries'
import type {
  CreatedPurchase,
  NewPurchaseInvoice,
  NewPurchasePayment,
} from '@/store/purchaseRecords'
import type { Store } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { readsOfProducts } from '../productWrites'
import { isSameSum, totalOfItems } from './sums'

const idsOf = (rows: { id: WireId }[]) => rows.map(({ id }) => id)

const readsOfPurchases = (storeId: WireId) =>
  [
    purchaseQueries.list(storeId).queryKey,
    purchaseQueries.anyDetail(storeId),
    inventoryQueries.ingredients(storeId).queryKey,
    ['store-purchase-history', storeId],
    ['store-economy-summary', storeId],
    ['store-economy-expenses', storeId],
    ['store-economy-top-products', storeId],
  ] as const

/** The payments typed with an invoice, for a back end that didn't record them with it. */
const useFirstPayments = (storeId: WireId) =>
  useWrite({
    send: ({ invoiceId, payments }: { invoiceId: WireId; payments: NewPurchasePayment[] }) =>
      http.post(paymentsPath(storeId, invoiceId), { payments }).catch(async (failure: unknown) => {
        // The invoice had none before: any that it has now are these.
        const found = isOutcomeUnknown(failure)
          ? await readNow(purchaseQueries.payments(storeId, invoiceId))
          : []
        if (found.length === 0) throw failure
      }),
    rowOf: ({ invoiceId }) => invoiceId,
    refreshes: readsOfPurchases(storeId),
    success: 'Pagos registrados',
    failure: 'La factura se creó, pero falló el registro de pagos',
  })

/** Registers an invoice and then its payments. `onDone` follows also when only those failed. */
export function useSavePurchaseInvoice(store: Store, onDone: () => void) {
  const firstPayments = useFirstPayments(store.id)
  const readList = () => readNow(purchaseQueries.list(store.id))

  const finish = async (answer: CreatedPurchase, { payments_draft }: NewPurchaseInvoice) => {
    const invoiceId = answer.invoice?.id ?? answer.invoice_id
    if (invoiceId && payments_draft.length > 0 && !answer.payments?.length) {
      await firstPayments.run({ invoiceId, payments: payments_draft })
    }
    onDone()
  }

  const purchase = useCheckedWrite({
    name: `purchase:${store.id}`,
    send: async (body: NewPurchaseInvoice) =>
      (await http.post<CreatedPurchase | undefined>(purchasesPath(store.id), body)) ?? {},
    before: () => readList().then(idsOf),
    find: async (body, known): Promise<CreatedPurchase | undefined> => {
      const invoice = (await readList()).find(
        ({ id, invoice_number, total_cost_usdt }) =>
          !known.includes(id) &&
          (invoice_number || null) === body.invoice_number &&
          isSameSum(total_cost_usdt, totalOfItems(body.items)),
      )
      if (!invoice) return undefined
      return { invoice, payments: await readNow(purchaseQueries.payments(store.id, invoice.id)) }
    },
    refreshes: [
      storeQueries.owner(store.slug).queryKey,
      ...readsOfProducts(store),
      ...readsOfPurchases(store.id),
    ],
    success: 'Compra registrada',
    failure: 'Error al registrar compra',
    onSuccess: (answer, body) => void finish(answer, body),
  })
  return { ...purchase, isRunning: purchase.isRunning || firstPayments.isRunning }
}

export type PurchaseSaving = ReturnType<typeof useSavePurchaseInvoice>

export function useAddPurchasePayment(storeId: WireId, invoiceId: WireId, onPaid: () => void) {
  const readPayments = () => readNow(purchaseQueries.payments(storeId, invoiceId))
  return useCheckedWrite({
    name: `purchase-payment:${invoiceId}`,
    send: (payment: NewPurchasePayment) => http.post(paymentsPath(storeId, invoiceId), payment),
    before: () => readPayments().then(idsOf),
    find: async (payment, known) =>
      (await readPayments()).find(
        ({ id, currency, amount_original, amount_usdt }) =>
          !known.includes(id) &&
          (currency || 'usdt') === payment.currency &&
          toCents(amount_original ?? amount_usdt) === toCents(payment.amount_original),
      ),
    refreshes: readsOfPurchases(storeId),
    success: 'Pago registrado',
    failure: 'No se pudo registrar el pago',
    onSuccess: onPaid,
  })
}
