import { formatUsd } from '@/core/format'
import { showFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { pause } from '@/core/pause'
import { beforeHandover } from '@/core/session/handover'
import { privateDraft } from '@/core/session/privateDraft'
import { tabUserId } from '@/core/session/storedSession'
import { timedDraft } from '@/core/session/timedDraft'
import { openOperation } from '@/core/writes/openOperation'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { type Charge, keptCharge, sendCharge } from '../checkout/charge'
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

/** How long a save may take when the device is handed over. The handover itself waits a little longer. */
const PATIENCE_MS = 4000
/** Customers' phones and addresses are deleted a week after the device was last used as a till. */
const GUESTS_LAST_MS = 7 * 86_400_000

const held = new Map<string, { counter: Counter; tables: Tables }>()

/** A table's name, with its store after a day at several tills: each has a table 1. */
const nameOf = ({ name }: Store, { table_label }: Pick<Sale, 'table_label'>) =>
  held.size > 1 ? `${table_label} de ${name}` : table_label

const draftOf = ({ id }: Store) => privateDraft(`left:sale:${id}`, keptSale, 'session')

/** What one page of a till works with: the sale on its counter, and the tables. */
export function openCounter(store: Store) {
  const draft = draftOf(store)
  const counter = createCounter(draft.read() ?? newSale(firstTableOf(store)))
  const keep = () => draft.write(counter.sale())
  // Written at once, because what is typed for the first product is stored under the sale's key.
  keep()
  counter.watch(keep)
  const totals = tableTotalsQuery(store.id)
  const tabs = tableTabsOf(store.id, (label, total) => {
    // Written after the list of totals has come: it may bring the table's old total.
    appQueryClient.ensureQueryData(totals).then(
      async () => {
        await appQueryClient.cancelQueries(totals)
        appQueryClient.setQueryData(totals.queryKey, (all) => ({ ...all, [label]: total }))
      },
      () => undefined,
    )
  })
  const guests = guestBookOf(
    timedDraft(`shop:tables:${store.id}`, keptBook, GUESTS_LAST_MS, 'local'),
  )
  const tables = new Tables(counter, tabs, releasesOf(store.id), guests)
  const owner = tabUserId()
  const openSale = () => openOperation(`sale:${store.id}`, keptCharge)
  // A sale without an answer is settled before somebody else takes the device. Other tills
  // don't see that it may be paid, and charge its table again.
  beforeHandover(async () => {
    const open = tabUserId() === owner && openSale()
    // A sale by QR is left alone: nobody has paid it yet, and nobody would see its code.
    if (!open || open.isRunning || open.input.qrFires) return
    if (!window.confirm(OPEN_QUESTION(nameOf(store, open.input), open.input))) return
    // The sale is set aside before it is sent again: the next cashier finds it whole if it gets no
    // answer, and else what was added to it.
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
    // Some lines belong on no table's account: those of a separate invoice, as all are in a
    // store without tables, and those that may be paid already.
    const isForNobody = isApart(sale) || isOpenSale(sale, openSale()?.input)
    const isForTable = !isForNobody && window.confirm(SAVE_QUESTION(nameOf(store, sale), sale))
    const save = () => Promise.race([tables.save(), pause(PATIENCE_MS).then(() => false)])
    if (isForTable ? await save() : !hasAdded(sale)) return
    leaveInvoice(store, counter)
    // An alert, because it must be read: at a sign-out a toast disappears with the page.
    if (isForTable) window.alert(LEFT_APART(nameOf(store, sale)))
    else toast.success(SET_ASIDE)
  })
  return { counter, tables }
}

/**
 * The sale on a store's counter, and its tables. Both stay when the screen is left, because the
 * way to the lobby lies right below "Pagar". The sale also stays after a reload.
 */
export function counterOf(store: Store) {
  const key = `${tabUserId()}:${store.id}`
  if (!held.has(key)) held.set(key, openCounter(store))
  const { counter, tables } = held.get(key)!
  // Without a draft, a colleague has taken the till over, with the sale that lay there. The new
  // sale is at the first table: at the old one, guests may have been named since.
  if (!draftOf(store).read()) counter.change(newSale(firstTableOf(store)))
  return { counter, tables }
}
