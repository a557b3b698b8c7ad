import { useQuery } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useState } from 'react'
import { formatUsd } from '@/core/format'
import { readAgain } from '@/core/net/queryClient'
import { decimalOf } from '@/core/typedNumbers'
import { sameId } from '@/core/wire'
import { useForm } from '@/core/writes/useForm'
import { useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { Dashboard } from '@/store/dashboard'
import { productQueries } from '@/store/products/productQueries'
import { inventoryQueries } from '@/store/stock/inventoryQueries'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { Supplier } from '@/store/stock/purchaseRecords'
import { toast } from '@/ui/overlays/toast'
import { useFollowingPrices } from '../editor/useFollowingPrices'
import { readsOfProducts } from '../productWrites'
import { newPurchaseOf, type PurchaseSaving } from '../purchases/purchaseWrites'
import { type Catalogue, completeCatalogue, withSkus } from './catalogueSteps'
import { totalsOf } from './costs'
import { blankDraft, type DraftPatch, keptDraft, type PurchaseDraft } from './draft'
import { creditOf, invoiceOf, objectionTo, unlinkedLines } from './invoiceBody'
import { isNewOrWanted } from './isNewOrWanted'
import { type LinePatch, patched, type PurchaseInvoiceLine, withChangesOf } from './lines'
import { rateOf } from './payments'

const OBJECTION_MS = 8000

/** Asks before a purchase is registered with a debt, as a payment may have been forgotten. */
function isPaidOrOnCredit(credit: number, supplier: Supplier | undefined): boolean {
  const creditor = supplier ? ` a ${supplier.name}` : ''
  const question = `Quedan ${formatUsd(credit)} por pagar${creditor}. ¿Registrar la compra a crédito?`
  return credit === 0 || window.confirm(question)
}

export function usePurchaseInvoiceForm(
  dashboard: Dashboard,
  { saving, onSent, isOpen }: { saving: PurchaseSaving; onSent: () => void; isOpen: boolean },
) {
  const { store, categories, vesPerUsdt } = dashboard
  const offerNewPrice = useFollowingPrices(store)
  const suppliers = useQuery(purchaseQueries.suppliers(store.id))
  const products = useQuery(productQueries.full(store.id))
  const ingredients = useQuery(inventoryQueries.ingredients(store.id))

  // Kept outside `useForm`, as uploads and readings answer late and must change the latest draft.
  const [blank] = useState(blankDraft)
  const workName = newPurchaseOf(store.id)
  const workFromBefore = useWorkFromBefore(workName, keptDraft)
  const [draft, setDraft] = useState(workFromBefore ?? blank)
  const [isSent, setIsSent] = useState(
    Boolean(workFromBefore && !workFromBefore.isNext && saving.open),
  )
  const goOn = useEffectEvent(() => {
    if (isSent) onSent()
  })
  useEffect(() => goOn(), [])
  const rate = rateOf(draft.split, vesPerUsdt)
  const catalogue: Catalogue = {
    storeId: store.id,
    categoryId: categories[0]?.id,
    products: products.data ?? [],
    rate,
  }
  const change = (patch: DraftPatch | ((now: PurchaseDraft) => DraftPatch)) =>
    setDraft((now) => ({ ...now, ...(typeof patch === 'function' ? patch(now) : patch) }))

  // Uploads and readings have to end first, so that the invoice is registered with their results.
  const [awaited, setAwaited] = useState(0)
  const isAwaiting = awaited > 0
  const finishFirst = (work: Promise<unknown>) => {
    setAwaited((now) => now + 1)
    void work.finally(() => setAwaited((now) => now - 1))
  }

  const [expandedKeys, setExpandedKeys] = useState<readonly string[]>([])

  const handleSubmit = async () => {
    // SKUs are given first: if the page is dropped before the catalogue is complete, the next try finds by them
    // what this one has created.
    const named = withSkus(draft.lines)
    change((now) => ({ lines: withChangesOf(now.lines, draft.lines, named) }))
    const supplier = suppliers.data?.find(({ id }) => sameId(id, draft.supplierId))
    if (!(await isNewOrWanted(store.id, draft.invoiceNumber, supplier))) return
    const lines = await completeCatalogue(named, catalogue)
    change((now) => ({ lines: withChangesOf(now.lines, named, lines) }))
    const completed = { ...draft, lines }
    const objection = objectionTo(completed, rate)
    if (objection) {
      toast.error(objection, { duration: OBJECTION_MS })
      // Opens the lines whose goods still have to be created.
      setExpandedKeys((now) => [...now, ...unlinkedLines(lines, rate).map(({ key }) => key)])
    } else if (isPaidOrOnCredit(creditOf(completed, rate), supplier)) {
      setIsSent(true)
      onSent()
      const priced = lines.flatMap(({ product, salePriceUSD }) =>
        product && salePriceUSD ? { before: product, price: decimalOf(salePriceUSD) } : [],
      )
      const offerPrices = () => offerNewPrice(priced, catalogue.products)
      if (await saving.run(invoiceOf(completed, rate, suppliers.data), offerPrices)) return
    }
    // The created goods stay, even if the invoice isn't registered.
    readAgain(readsOfProducts(store))
  }
  const sending = useForm({
    initial: {},
    // Without the list of products, each typed name would be created as a new product.
    isReady: products.data !== undefined && !isAwaiting && !saving.isUnsettled && !saving.isRunning,
    send: handleSubmit,
  })
  const isSaving = sending.isSending || saving.isRunning
  const isOpenHere = isSent && saving.open !== undefined
  const isUnsaved = draft !== blank && !isSaving && !isOpenHere
  // Once the payments are being sent, the invoice itself has arrived.
  const { isRunning: isPaying, open: unsettledPayments } = saving.firstPayments
  const hasArrived = isSent && (isPaying || unsettledPayments !== undefined)
  const isWork = isOpen && draft !== blank && !hasArrived
  const hasLostImage = draft.invoiceImage !== '' || draft.hasLostImage
  const reading = draft.reading && { ...draft.reading, photo: '' }
  const isNext = saving.open !== undefined && !isSent
  useKeptWork(
    workName,
    isWork ? { ...draft, invoiceImage: '', hasLostImage, reading, isNext } : null,
  )

  return {
    store,
    rate,
    catalogue,
    reads: { suppliers, products, ingredients },
    draft,
    totals: totalsOf(draft, rate),
    change,
    updateItem: (key: string, patch: LinePatch) =>
      change(({ lines }) => ({ lines: patched(lines, key, patch) })),
    isExpanded: ({ key }: PurchaseInvoiceLine) => expandedKeys.includes(key),
    toggleExpanded: ({ key }: PurchaseInvoiceLine) =>
      setExpandedKeys((now) =>
        now.includes(key) ? now.filter((other) => other !== key) : [...now, key],
      ),
    /** Keeps the purchase from being registered until this work, such as an upload, has ended. */
    finishFirst,
    isAwaiting,
    isSaving,
    /** Whether the form takes no typing: it closes with the answer, and new text would be lost. */
    isClosed: isSaving || isOpenHere,
    sending: { ...sending, isUnsaved },
  }
}

export type PurchaseForm = ReturnType<typeof usePurchaseInvoiceForm>

export interface LineProps {
  form: PurchaseForm
  line: PurchaseInvoiceLine
}
