import { useEffect, useEffectEvent, useState } from 'react'
import { rowsOf, or, readKept, record, type Shape, asText, asId } from '@/core/kept'
import { takeLeftDrafts } from '@/core/session/leftDrafts'
import { tabUserId } from '@/core/session/storedSession'
import { writeStored } from '@/core/storage'
import type { WireId } from '@/core/wire'
import { takeOver } from '@/core/writes/openOperation'
import type { Store } from '@/store/records'
import { createListeners } from '@/ui/listeners'
import { toast } from '@/ui/overlays/toast'
import { type PaidTable, paidOffTable, UNREAD_ACCOUNT } from './account'
import { without } from './cart'
import { keptSale } from './keptSale'
import {
  type Counter,
  hasAdded,
  isBegun,
  isOpenSale,
  newSale,
  nothingEntered,
  type Sale,
} from './sale'
import { forgetUnusedHoldsOf, keepUnusedHoldsOf } from './unusedHolds'

/** An invoice that was set aside. */
export interface PosDraft extends Sale {
  id: string
  created_at: string
  store_id: WireId
  slug: string
  /** The cashier who left it on the counter when somebody else took the device. */
  left_by?: string | null
}

export const posDraft: Shape<PosDraft> = (kept) => ({
  ...record<Omit<PosDraft, keyof Sale>>({
    id: asText,
    created_at: or(asText, ''),
    store_id: or(asId, ''),
    slug: or(asText, ''),
  })(kept),
  ...keptSale(kept),
})

const MOST_DRAFTS = 50
export const SET_ASIDE = 'Factura guardada en curso'
/** Long enough to notice that a whole order was cleared, and to reach the button by keyboard. */
const UNDO_MS = 30_000
/** The id of the toast that offers a cleared order again. */
const undoToast = ({ saleKey }: Pick<Sale, 'saleKey'>) => `cleared:${saleKey}`

const keyOf = ({ slug }: Store) => `pos_drafts_${slug || 'default'}`

function readDrafts(store: Store): PosDraft[] {
  return readKept(keyOf(store), rowsOf(posDraft)) ?? []
}

/** Tells the open screen about changed drafts: "Deshacer" may be pressed on another screen. */
const { watch, tell } = createListeners()
function writeDrafts(store: Store, drafts: readonly PosDraft[]): boolean {
  const isKept = writeStored(keyOf(store), drafts)
  tell()
  return isKept
}

function withDraft(
  drafts: PosDraft[],
  sale: Sale & Pick<PosDraft, 'left_by'>,
  { id: store_id, slug }: Store,
): PosDraft[] {
  const id = `${Date.now()}-${Math.random().toString(36).slice(2, 8)}`
  const draft = { ...sale, id, created_at: new Date().toISOString(), store_id, slug }
  return [draft, ...drafts].slice(0, MOST_DRAFTS)
}

/** Sets the invoice on the counter aside for the next person at this device. */
export function leaveInvoice(store: Store, counter: Counter): void {
  const left = { ...counter.sale(), left_by: tabUserId() }
  const drafts = withDraft(readDrafts(store), left, store)
  if (writeDrafts(store, drafts)) {
    counter.change(({ table_label }) => newSale(table_label))
  }
}

/**
 * Sets aside what colleagues left on the counter, whose session may have ended or whose page
 * the phone dropped. If a sale of theirs has no answer, the next cashier confirms it.
 */
export function takeOverTill(store: Store): void {
  takeOver(`sale:${store.id}`, () => true)
  takeLeftDrafts(`left:sale:${store.id}`, keptSale, (sale, left_by) => {
    if (!hasAdded(sale)) return true
    // The order is on no table's account, so its table looks free. The message says where the order is.
    toast(`${sale.table_label}: quedó un pedido en «Recuperar facturas»`)
    return writeDrafts(store, withDraft(readDrafts(store), { ...sale, left_by }, store))
  })
}

/** The drafts without a sale that was charged after all. What was added to it since stays. */
export const withoutSold = (drafts: readonly PosDraft[], sold: PaidTable): PosDraft[] =>
  drafts.flatMap((draft) => {
    if (draft.saleKey !== sold.saleKey) return draft
    // What a waiter has added is still owed at the table.
    const owed = without(draft.account.lines, paidOffTable(sold))
    const cart = without(without(draft.cart, sold.cart), owed)
    return cart.length === 0 ? [] : { ...draft, ...nothingEntered(), account: UNREAD_ACCOUNT, cart }
  })

export function dropSold(store: Store, sold: PaidTable): void {
  toast.dismiss(undoToast(sold))
  writeDrafts(store, withoutSold(readDrafts(store), sold))
}

export type Drafts = ReturnType<typeof useDrafts>

/** The invoices set aside on this device, newest first. A restored one joins its table's account again. */
export function useDrafts(store: Store, counter: Counter, tables: { rejoin: () => Promise<void> }) {
  const [drafts, setDrafts] = useState(() => readDrafts(store))

  // Read anew each time: another tab may have set one aside.
  const update = (change: (now: PosDraft[]) => readonly PosDraft[]) =>
    writeDrafts(store, change(readDrafts(store)))
  const setAside = (sale: Sale, others = (now: PosDraft[]) => now) => {
    update((now) => withDraft(others(now), sale, store))
    toast.success(SET_ASIDE)
  }
  const clear = () => counter.change(({ table_label }) => newSale(table_label))
  /**
   * Returns whether it worked. If the invoice's charge has no answer yet, that charge comes
   * back with it, which is impossible while this cashier has another one open.
   */
  const bringBack = (sale: Sale): boolean => {
    if (!takeOver<PaidTable>(`sale:${store.id}`, (open) => isOpenSale(sale, open))) {
      toast.error('Confirma antes la venta que quedó sin respuesta.')
      return false
    }
    counter.change({
      ...sale,
      account: sale.account.lines.length || sale.account.sent ? sale.account : UNREAD_ACCOUNT,
    })
    forgetUnusedHoldsOf(sale.cart)
    void tables.rejoin()
    return true
  }

  const restore = ({
    id,
    created_at: _at,
    store_id: _store,
    slug: _slug,
    left_by: _leaver,
    ...sale
  }: PosDraft) => {
    const left = counter.sale()
    if (!bringBack(sale)) return
    // The order on the counter is set aside in exchange: it is the next customer's, who has yet to pay.
    const others = (now: PosDraft[]) => now.filter((draft) => draft.id !== id)
    if (hasAdded(left)) setAside(left, others)
    else update(others)
    toast.success('Factura recuperada')
  }
  /** A cashier who comes back before a colleague has taken over finds their own sale on the counter. */
  const goOnWithOwn = useEffectEvent(() => {
    const own = readDrafts(store).find(({ left_by }) => left_by && left_by === tabUserId())
    if (own && !isBegun(counter.sale())) restore(own)
  })

  useEffect(() => {
    const look = () => setDrafts(readDrafts(store))
    const stopWatching = watch(look)
    // An invoice that another tab has restored may be charged there, so it leaves this list.
    const hear = ({ key }: StorageEvent) => {
      if (key === keyOf(store)) look()
    }
    window.addEventListener('storage', hear)
    takeOverTill(store)
    goOnWithOwn()
    return () => {
      stopWatching()
      window.removeEventListener('storage', hear)
    }
  }, [store])

  return {
    drafts,
    setAside,
    restore,
    resetSale: () => {
      const sale = counter.sale()
      clear()
      keepUnusedHoldsOf(sale.cart)
      const id = toast('Orden vaciada', {
        id: undoToast(sale),
        duration: UNDO_MS,
        action: { label: 'Deshacer', onClick: () => void bringBack(sale) },
      })
      // The offer ends when the next order begins, because undoing replaces what is on the counter.
      const stopWatching = counter.watch(() => {
        if (!isBegun(counter.sale())) return
        toast.dismiss(id)
        stopWatching()
      })
    },
    saveDraftAndReset: () => {
      const sale = counter.sale()
      if (!isBegun(sale)) return
      setAside(sale)
      clear()
    },
    dropSold: (sold: PaidTable) => dropSold(store, sold),
    clearAll: () => {
      const cleared = readDrafts(store)
      update(() => [])
      // Only the last hour is kept, so the newest invoice comes last: its hour is reserved for longest.
      const lines = cleared.toReversed().flatMap(({ cart }) => cart)
      keepUnusedHoldsOf(lines)
      const undo = () => {
        update((now) => [...now, ...cleared])
        forgetUnusedHoldsOf(lines)
      }
      toast('Facturas eliminadas', {
        duration: UNDO_MS,
        action: { label: 'Deshacer', onClick: undo },
      })
    },
  }
}
