import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { raffleQueries } from '../queries'
import type { RaffleListFilters } from '../records'
import { useRaffleFilters } from './useRaffleFilters'

const ON_SALE: RaffleListFilters = {
  visibility: ['public', 'company'],
  status: ['active', 'pending'],
  sortBy: 'created',
  sortOrder: 'desc',
}

const isCode = (search: string) => /^\d{6}$/.test(search.trim())

/** The lobby's page of raffles, with what narrows it down. */
export function useRaffleList() {
  const { filters, updateFilter, clearFilters } = useRaffleFilters(ON_SALE)
  const [search, setSearch] = useState('')
  const read = useQuery({
    ...raffleQueries.list({
      ...filters,
      // A private raffle is reached by its code.
      visibility: isCode(search) ? undefined : filters.visibility,
      // Somebody who looks for a raffle by name wants it also after its draw.
      status: search.trim() ? undefined : filters.status,
      search: search || undefined,
    }),
    placeholderData: keepPreviousData,
  })

  const page = filters.page ?? 1
  const lastPage = Math.max(1, read.data?.totalPages ?? 1)
  if (read.data && !read.isPlaceholderData && page > lastPage) updateFilter('page', lastPage)

  return {
    read,
    filters,
    updateFilter,
    clearFilters,
    page,
    search,
    /** The same text again, as Enter sends it, reads the list anew. */
    searchFor: (text: string) => (text === search ? void read.refetch() : setSearch(text)),
  }
}

export type RaffleList = ReturnType<typeof useRaffleList>
