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

/** A payment that was forgotten must not become a debt by itself. */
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

  // Not among `useForm`'s values: uploads and readings answer late, and must change what stands then.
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

  // Whoever was told "Imagen lista para guardar" must find it in what is registered.
  const [awaited, setAwaited] = useState(0)
  const isAwaiting = awaited > 0
  const finishFirst = (work: Promise<unknown>) => {
    setAwaited((now) => now + 1)
    void work.finally(() => setAwaited((now) => now - 1))
  }

  // By a line's key: opening a panel is no edit.
  const [expanded, setExpanded] = useState<readonly string[]>([])

  const handleSubmit = async () => {
    // First of all: the page may be hidden from here on, and go before the pass over the lines has
    // ended. By its SKU the next try finds what this one made.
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
      // There the goods can be created.
      setExpanded((now) => [...now, ...unlinkedLines(lines, rate).map(({ key }) => key)])
    } else if (isPaidOrOnCredit(creditOf(completed, rate), supplier)) {
      setIsSent(true)
      onSent()
      const priced = lines.flatMap(({ product, salePriceUSD }) =>
        product && salePriceUSD ? { before: product, price: decimalOf(salePriceUSD) } : [],
      )
      const offerPrices = () => offerNewPrice(priced, catalogue.products)
      if (await saving.run(invoiceOf(completed, rate, suppliers.data), offerPrices)) return
    }
    // What the pass created stays, also without the invoice.
    readAgain(readsOfProducts(store))
  }
  const sending = useForm({
    initial: {},
    // Without the store's products, every typed name would become a second one.
    isReady: products.data !== undefined && !isAwaiting && !saving.isUnsettled && !saving.isRunning,
    send: handleSubmit,
  })
  const isSaving = sending.isSending || saving.isRunning
  const isOpenHere = isSent && saving.open !== undefined
  const isUnsaved = draft !== blank && !isSaving && !isOpenHere
  // With its payments on their way, the invoice itself has arrived.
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
    isExpanded: ({ key }: PurchaseInvoiceLine) => expanded.includes(key),
    toggleExpanded: ({ key }: PurchaseInvoiceLine) =>
      setExpanded((now) =>
        now.includes(key) ? now.filter((other) => other !== key) : [...now, key],
      ),
    /** The purchase can't be registered before this has ended: an upload, a reading. */
    finishFirst,
    isAwaiting,
    isSaving,
    /** The form closes with the answer: a line that was added meanwhile would go with it. */
    isClosed: isSaving || isOpenHere,
    sending: { ...sending, isUnsaved },
  }
}

export type PurchaseForm = ReturnType<typeof usePurchaseInvoiceForm>

export interface LineProps {
  form: PurchaseForm
  line: PurchaseInvoiceLine
}
