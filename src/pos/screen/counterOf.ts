import { formatUsd } from '@/core/format'
import { showFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { pause } from '@/core/pause'
import { beforeHandover } from '@/core/session/handover'
import { lastingDraft } from '@/core/session/lastingDraft'
import { privateDraft } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { openOperation } from '@/core/writes/openOperation'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { type Charge, sendCharge } from '../checkout/charge'
import { keptSale } from '../sale/keptSale'
import {
  type Counter,
  createCounter,
  hasAdded,
  isApart,
  isOpenSale,
  newSale,
  type Sale,
} from '../sale/sale'
import { dropSold, leaveInvoice, SET_ASIDE } from '../sale/useDrafts'
import { guestBookOf, keptBook } from '../tables/guestBook'
import { releasesOf } from '../tables/releases'
import { hasUnsavedLines, takenOffBy, Tables } from '../tables/Tables'
import { firstTableOf, tableTabsOf, tableTotalsQuery } from '../tables/tableTabs'

const SAVE_QUESTION = (table: string, sale: Sale) =>
  `${table} tiene cambios no guardados. ${takenOffBy(sale)} ¿Guardarlos para quien siga?`
const LEFT_APART = (table: string) =>
  `No se pudo guardar en ${table}. Dile a quien siga que el pedido está en «Recuperar facturas».`
const OPEN_QUESTION = (table: string, { total }: Charge) =>
  `La venta de ${formatUsd(total)} en ${table} quedó sin respuesta. ¿Confirmarla de nuevo antes de salir? No se cobra dos veces.`

/** Less than a handover waits for. */
const PATIENCE_MS = 4000
/** Their phones and addresses don't stay on a device that is no till any more. */
const GUESTS_LAST_MS = 7 * 86_400_000

const held = new Map<string, { counter: Counter; tables: Tables }>()

/** Whoever leaves after a day at two tills is asked for both, and each has a table 1. */
const nameOf = ({ name }: Store, { table_label }: Pick<Sale, 'table_label'>) =>
  held.size > 1 ? `${table_label} de ${name}` : table_label

const draftOf = ({ id }: Store) => privateDraft(`sale:${id}`, keptSale, 'session')

/** What one page of a till works with. */
export function openCounter(store: Store) {
  const draft = draftOf(store)
  const counter = createCounter(draft.read() ?? newSale(firstTableOf(store)))
  const keep = () => draft.write(counter.sale())
  // Now already: what is typed for its first product is kept by its key.
  keep()
  counter.watch(keep)
  const totals = tableTotalsQuery(store.id)
  const tabs = tableTabsOf(store.id, (label, total) => {
    // After the list, which may still be on its way with what the table owed before.
    appQueryClient.ensureQueryData(totals).then(
      async () => {
        await appQueryClient.cancelQueries(totals)
        appQueryClient.setQueryData(totals.queryKey, (all) => ({ ...all, [label]: total }))
      },
      () => undefined,
    )
  })
  const guests = guestBookOf(
    lastingDraft(`shop:tables:${store.id}`, keptBook, GUESTS_LAST_MS, 'local'),
  )
  const tables = new Tables(counter, tabs, releasesOf(store.id), guests)
  const owner = tabUserId()
  const openSale = () => openOperation<Charge>(`sale:${store.id}`)
  // No other till sees that it may be paid, and its table would be charged again there.
  beforeHandover(async () => {
    const open = tabUserId() === owner && openSale()
    // By QR nobody has paid yet, and the code would be shown to no one.
    if (!open || open.isRunning || open.input.qrFires) return
    if (!window.confirm(OPEN_QUESTION(nameOf(store, open.input), open.input))) return
    // There it is found if no answer comes, and else what was added to it since.
    if (isOpenSale(counter.sale(), open.input)) leaveInvoice(store, counter)
    await open.settle(sendCharge).catch((error: unknown) => {
      showFailure(error, 'La venta no se pudo confirmar')
      throw error
    })
    dropSold(store, open.input)
    await tables.release(open.input)
  })
  beforeHandover(async () => {
    const sale = counter.sale()
    if (tabUserId() !== owner || !hasUnsavedLines(sale)) return
    // An invoice of its own is on nobody's bill, as all are in a store without tables, and one that may
    // be paid must not get there again.
    const isForNobody = isApart(sale) || isOpenSale(sale, openSale()?.input)
    const isForTable = !isForNobody && window.confirm(SAVE_QUESTION(nameOf(store, sale), sale))
    const save = () => Promise.race([tables.save(), pause(PATIENCE_MS).then(() => false)])
    if (isForTable ? await save() : !hasAdded(sale)) return
    leaveInvoice(store, counter)
    // This has to be read, and at a sign-out a toast goes with the page.
    if (isForTable) window.alert(LEFT_APART(nameOf(store, sale)))
    else toast.success(SET_ASIDE)
  })
  return { counter, tables }
}

/**
 * The sale on a store's counter, and its tables, which it may get later. They outlast the screen, since the way
 * to the lobby lies right below "Pagar", and the sale outlasts a reload of its tab.
 */
export function counterOf(store: Store) {
  const key = `${tabUserId()}:${store.id}`
  if (!held.has(key)) held.set(key, openCounter(store))
  const { counter, tables } = held.get(key)!
  // A colleague has taken the till over meanwhile, and with it what lay there. At the table where it lay,
  // guests may have been named since.
  if (!draftOf(store).read()) counter.change(newSale(firstTableOf(store)))
  return { counter, tables }
}
