import { apiPath, http } from '@/core/net/http'
import { plainText } from '@/core/search'
import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/useCheckedWrite'
import { customerQueries, type FoundCustomer, type NewCustomer } from './customers'

/**
 * Adds somebody to a store's register, which takes each document once: after a lost answer,
 * whoever stands there under that document and name is them.
 */
export function registerCustomer(storeId: WireId, customer: NewCustomer): Promise<FoundCustomer> {
  const { ci_prefix, ci_number, full_name } = customer
  const document = `${ci_prefix}-${ci_number}`
  const isThem = (one: FoundCustomer) =>
    one.ci_full === document && plainText(one.full_name ?? '') === plainText(full_name.trim())
  return orFoundInPlace(
    http.post<FoundCustomer>(apiPath`/api/store/${storeId}/customers`, customer),
    async () => (await readNow(customerQueries.search(storeId, ci_number))).find(isThem),
  )
}
