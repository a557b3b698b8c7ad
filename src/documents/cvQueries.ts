import { useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import type { Cv } from './cvRecords'

const SELECTED = '/api/cv-builder/selected-for-invoice'

export const useMyActiveCvs = () =>
  useQuery({
    queryKey: ['my-active-cvs'],
    queryFn: async ({ signal }) =>
      (await http.get<{ cvs?: Cv[] }>('/api/cv-builder/my-active-cvs', { signal })).cvs ?? [],
  })

/** The one that goes with the user's next invoices. */
export const useSelectedInvoiceCv = () =>
  useQuery({
    queryKey: ['selected-invoice-cv'],
    queryFn: async ({ signal }) =>
      (await http.get<{ cv?: Cv | null }>(SELECTED, { signal })).cv ?? null,
  })

export const CV_LISTS = [['user-cvs'], ['my-active-cvs'], ['selected-invoice-cv']] as const

export const useSelectCvForInvoice = () =>
  useWrite({
    send: (cv_id: WireId) => http.post(SELECTED, { cv_id }),
    refreshes: CV_LISTS,
    success: 'CV aplicado para factura',
    failure: 'Error al seleccionar CV',
  })

export const useDeleteCv = (failure = 'Error al eliminar CV') =>
  useWrite({
    send: (id: WireId) => http.delete(apiPath`/api/cv-builder/cv/${id}`),
    refreshes: CV_LISTS,
    success: 'CV eliminado',
    failure,
  })
