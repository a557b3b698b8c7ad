import { useQuery } from '@tanstack/react-query'
import { useEffect } from 'react'
import { useListAddress } from '@/core/links/useListAddress'
import type { WireId } from '@/core/wire'
import { customerQueries } from '@/store/people/customers'

export const PAGE_SIZES = ['10', '20', '50', '100']
const AT_START = { search: '', status: '', source: '', tier_id: '', limit: '20' }

/** The page of a store's customers that the address names. */
export function useRegister(storeId: WireId) {
  const {
    filters: chosen,
    filter,
    offset,
    setOffset,
  } = useListAddress('clients', { filters: AT_START })
  const limit = Number(PAGE_SIZES.includes(chosen.limit) ? chosen.limit : AT_START.limit)
  const page = Math.floor(offset / limit) + 1
  const filters = { ...chosen, page, limit, status: chosen.status || 'all' }
  const read = useQuery(customerQueries.page(storeId, filters))

  // The last page goes when its customers move to a tier that the filter leaves out.
  const lastPage = Math.max(1, read.data?.pagination?.totalPages ?? 1)
  const isPastTheEnd = read.isSuccess && !read.isPlaceholderData && page > lastPage
  useEffect(() => {
    if (isPastTheEnd) setOffset((lastPage - 1) * limit)
  }, [isPastTheEnd, lastPage, limit, setOffset])

  const isFiltered = Boolean(chosen.search || chosen.status || chosen.source || chosen.tier_id)
  return { read, filters, filter, setOffset, isFiltered }
}

export type Register = ReturnType<typeof useRegister>
