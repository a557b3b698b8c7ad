/*
 * Pairs each of the defender's readings with its cache key, so that screens, cache reads and
 * refreshes share one entry.
 */
import { queryOptions } from '@tanstack/react-query'
import { loadDefenderRanking, loadDefenderScore, loadDefenderUpgrades } from './calls'

export const defenderQueries = {
  levels: queryOptions({
    queryKey: ['defender-levels'],
    queryFn: async ({ signal }) => {
      const { success, upgrades } = await loadDefenderUpgrades(signal)
      // Thrown, so that the query counts as failed.
      if (!success) throw new Error('The answer has no levels')
      return upgrades
    },
  }),
  ranking: queryOptions({
    queryKey: ['defender-ranking'],
    // A missing ranking becomes an empty list, as a query mustn't return undefined.
    queryFn: async ({ signal }) => (await loadDefenderRanking(signal)).ranking ?? [],
    staleTime: 0,
  }),
  score: queryOptions({
    queryKey: ['defender-score'],
    queryFn: ({ signal }) => loadDefenderScore(signal),
    staleTime: 0,
  }),
}
