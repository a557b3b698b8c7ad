/*
 * Gives the rate from the fiat query, without data until loaded.
 */
import { useQuery } from '@tanstack/react-query'
import { bcvRateOf, fiatQuery } from '@/core/money/fiat'

export const useBsPerUsd = () => bcvRateOf(useQuery(fiatQuery).data)
