/*
 * Reads the user's active CVs and the one selected for invoices. Both keys begin with CVS, so
 * refreshing that key reaches them together with the other lists.
 */
import { queryOptions, useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { Cv } from './cvRecords'

export const SELECTED_CV = '/api/cv-builder/selected-for-invoice'

/** The key of every list of CVs. */
export const CVS = sharedKey('cvs')

export const activeCvs = queryOptions({
  queryKey: [...CVS, 'active'],
  queryFn: async ({ signal }) =>
    (await http.get<{ cvs?: Cv[] }>('/api/cv-builder/my-active-cvs', { signal })).cvs ?? [],
})
export const useMyActiveCvs = () => useQuery(activeCvs)

/** The CV that goes with the user's next invoices. */
export const selectedCv = queryOptions({
  queryKey: [...CVS, 'selected'],
  // Null means that none is selected; TanStack Query doesn't accept undefined as data.
  queryFn: async ({ signal }) =>
    (await http.get<{ cv?: Cv | null }>(SELECTED_CV, { signal })).cv ?? null,
})
export const useSelectedInvoiceCv = () => useQuery(selectedCv)
