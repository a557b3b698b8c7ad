import { usePagedList } from '@/core/links/usePagedList'
import { raffleQueries } from '../queries'
import type { RaffleListFilters } from '../records'

const ON_SALE = {
  search: '',
  visibility: 'public,company',
  status: 'active,pending',
  mode: '',
  sortBy: 'created',
  sortOrder: 'desc',
}

const isCode = (search: string) => /^\d{6}$/.test(search.trim())
const valuesIn = (filter: string) => (filter ? filter.split(',') : undefined)

const asWireFilters = (filters: typeof ON_SALE) =>
  ({
    // A code also finds a private raffle.
    visibility: isCode(filters.search) ? undefined : valuesIn(filters.visibility),
    // A search by name also finds ended raffles.
    status: filters.search.trim() ? undefined : valuesIn(filters.status),
    mode: valuesIn(filters.mode),
    sortBy: filters.sortBy || undefined,
    sortOrder: filters.sortOrder || undefined,
    search: filters.search || undefined,
  }) as RaffleListFilters

/** A page of the lobby's raffles, with its filters. */
export function useRaffleList() {
  const list = usePagedList('raffles', {
    filters: ON_SALE,
    query: ({ filters, page }) =>
      raffleQueries.list({ ...asWireFilters(filters), page: page > 1 ? page : undefined }),
    pageOf: ({ raffles, total, totalPages }) => ({ rows: raffles, total, pages: totalPages }),
  })
  const { search } = list.filters
  return {
    ...list,
    /** Drops all filters, also those with which the lobby opens. */
    dropFilters: () =>
      list.setFilters({ visibility: '', status: '', mode: '', sortBy: '', sortOrder: '' }),
    /** Enter sends the same text again, which reads the list anew. */
    searchFor: (text: string) =>
      text === search ? void list.read.refetch() : list.setFilters({ search: text }),
  }
}

export type RaffleList = ReturnType<typeof useRaffleList>
