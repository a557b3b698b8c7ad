/*
 * Reads one page of customers with the filters and the page size held in the address, and returns
 * the list together with the means to change them.
 */
import { useListAddress } from '@/core/links/useListAddress'
import { usePagedList } from '@/core/links/usePagedList'
import type { WireId } from '@/core/wire'
import { customerQueries } from '@/store/people/customers'

export const PAGE_SIZES = ['10', '20', '50', '100']
const USUAL_SIZE = '20'

/** One page of a store's customers, as the address says. */
export function useRegister(storeId: WireId) {
  const size = useListAddress('clients', { filters: { limit: USUAL_SIZE } }).filter('limit')
  // The address can hold any text, so a size outside `PAGE_SIZES` falls back: '50' gives 50, '37'
  // gives 20.
  const limit = Number(PAGE_SIZES.includes(size.value) ? size.value : USUAL_SIZE)
  const list = usePagedList('clients', {
    filters: { search: '', status: '', source: '', tier_id: '' },
    limit,
    query: ({ filters, page }) =>
      customerQueries.page(storeId, { ...filters, status: filters.status || 'all', page, limit }),
    pageOf: ({ clients, pagination }) => ({ rows: clients, total: pagination?.total }),
  })
  return { ...list, limit, setSize: size.onChange }
}

export type Register = ReturnType<typeof useRegister>
