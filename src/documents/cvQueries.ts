import { useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import type { Cv } from './cvRecords'

const SELECTED = '/api/cv-builder/selected-for-invoice'

/** Every list in which a CV may stand. */
export const CVS = sharedKey('cvs')

export const useMyActiveCvs = () =>
  useQuery({
    queryKey: [...CVS, 'active'],
    queryFn: async ({ signal }) =>
      (await http.get<{ cvs?: Cv[] }>('/api/cv-builder/my-active-cvs', { signal })).cvs ?? [],
  })

/** The one that goes with the user's next invoices. */
export const useSelectedInvoiceCv = () =>
  useQuery({
    queryKey: [...CVS, 'selected'],
    queryFn: async ({ signal }) =>
      (await http.get<{ cv?: Cv | null }>(SELECTED, { signal })).cv ?? null,
  })

const INVOICE_QUESTION =
  'Las tiendas donde compres verán este CV, con tu cédula y dirección. ¿Continuar?'

/** Asks first, as it can't be taken back. */
export function useSelectCvForInvoice() {
  const { run, isRunning } = useWrite({
    send: (cv_id: WireId) => http.post(SELECTED, { cv_id }),
    refreshes: [CVS],
    success: 'CV aplicado para factura',
    failure: 'Error al seleccionar CV',
  })
  return {
    askAndRun: (id: WireId) => void (window.confirm(INVOICE_QUESTION) && run(id)),
    isRunning,
  }
}

export const useDeleteCv = (failure = 'Error al eliminar CV') =>
  useWrite({
    send: (id: WireId) => http.delete(apiPath`/api/cv-builder/cv/${id}`),
    refreshes: [CVS],
    success: 'CV eliminado',
    failure,
  })
