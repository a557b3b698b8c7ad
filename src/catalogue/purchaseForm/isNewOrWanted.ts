import { showFailure } from '@/core/net/failures'
import type { WireId } from '@/core/wire'
import { readNow } from '@/core/writes/storedNow'
import { purchaseQueries } from '@/store/stock/purchaseQueries'
import type { Supplier } from '@/store/stock/purchaseRecords'

/** An invoice's number without leading zeros, as not everybody copies them from the paper. */
const numberKey = (number: string | null | undefined) =>
  number?.trim().toLowerCase().replace(/^0+/, '')

/** Asks before an invoice is entered twice: that doubles stock and expenses, and no purchase can be voided. */
export async function isNewOrWanted(
  storeId: WireId,
  number: string,
  supplier: Supplier | undefined,
): Promise<boolean> {
  if (!supplier || !numberKey(number)) return true
  try {
    const isKnown = (await readNow(purchaseQueries.list(storeId))).some(
      ({ supplier_name, invoice_number }) =>
        supplier_name === supplier.name && numberKey(invoice_number) === numberKey(number),
    )
    const question = `La factura ${number.trim()} de ${supplier.name} ya está registrada. ¿Registrarla otra vez?`
    return !isKnown || window.confirm(question)
  } catch (error) {
    showFailure(error, 'Error al registrar compra')
    return false
  }
}
