import { apiPath, http } from '@/core/net/http'
import { normalizeVenezuelanPhone } from '@/core/phones'
import { plainText } from '@/core/search'
import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { customerQueries, type FoundCustomer, type NewCustomer } from './customers'

/**
 * Adds a person to a store's register, which takes each document once. If the register already holds the same
 * data, that is the person: the till has filled it in, or the answer to an earlier press got lost.
 */
export function registerCustomer(storeId: WireId, customer: NewCustomer): Promise<FoundCustomer> {
  const { ci_prefix, ci_number, full_name, phone, email } = customer
  const isThem = (one: FoundCustomer) =>
    // The search finds everybody on the platform.
    one.is_store_customer !== false &&
    one.ci_full === `${ci_prefix}-${ci_number}` &&
    plainText(one.full_name ?? '') === plainText(full_name.trim()) &&
    (!phone || normalizeVenezuelanPhone(one.phone) === normalizeVenezuelanPhone(phone)) &&
    (!email || one.email?.toLowerCase() === email.toLowerCase())
  return orFoundInPlace(
    http.post<FoundCustomer>(apiPath`/api/store/${storeId}/customers`, customer),
    async () => (await readNow(customerQueries.search(storeId, ci_number))).find(isThem),
    () => true,
  )
}
