/*
 * Keeps a set of raffle filters in component state, changed one key at a time or emptied at once;
 * `initial` counts only at the first render.
 */
import { useState } from 'react'
import type { RaffleListFilters } from '../records'

export function useRaffleFilters(initial: RaffleListFilters = {}) {
  const [filters, setFilters] = useState(initial)
  return {
    filters,
    updateFilter: <Key extends keyof RaffleListFilters>(key: Key, value: RaffleListFilters[Key]) =>
      setFilters((others) => ({ ...others, [key]: value })),
    /** The initial ones go too. */
    clearFilters: () => setFilters({}),
  }
}
