import { queryOptions, useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { type Cv, personOf } from './cvRecords'

const SELECTED = '/api/cv-builder/selected-for-invoice'

/** Every list in which a CV may stand. */
export const CVS = sharedKey('cvs')

const activeCvs = queryOptions({
  queryKey: [...CVS, 'active'],
  queryFn: async ({ signal }) =>
    (await http.get<{ cvs?: Cv[] }>('/api/cv-builder/my-active-cvs', { signal })).cvs ?? [],
})
export const useMyActiveCvs = () => useQuery(activeCvs)

/** The one that goes with the user's next invoices. */
const selectedCv = queryOptions({
  queryKey: [...CVS, 'selected'],
  queryFn: async ({ signal }) =>
    (await http.get<{ cv?: Cv | null }>(SELECTED, { signal })).cv ?? null,
})
export const useSelectedInvoiceCv = () => useQuery(selectedCv)

const INVOICE_QUESTION =
  'Las tiendas donde compres verán este CV, con tu cédula y dirección. ¿Continuar?'

/** Asks first, as it can't be taken back. */
export function useSelectCvForInvoice() {
  const { run, isRunning } = useWrite({
    // Whoever read that it failed would think that no store sees their cédula.
    send: (cv_id: WireId) =>
      orFoundInPlace<unknown>(http.post(SELECTED, { cv_id }), async () =>
        sameId((await storedNow(selectedCv))?.id, cv_id),
      ),
    refreshes: [CVS],
    success: 'CV aplicado para factura',
    failure: 'Error al seleccionar CV',
  })
  return {
    askAndRun: (id: WireId) => void (window.confirm(INVOICE_QUESTION) && run(id)),
    isRunning,
  }
}

/** Asks first, and says which: an hour's work goes with it. */
export function useDeleteCv(failure = 'Error al eliminar CV') {
  const { run, isRunning } = useWrite({
    send: (wanted: WireId) =>
      orFoundInPlace<unknown>(http.delete(apiPath`/api/cv-builder/cv/${wanted}`), async () =>
        (await storedNow(activeCvs)).every(({ id }) => !sameId(id, wanted)),
      ),
    refreshes: [CVS],
    success: 'CV eliminado',
    failure,
  })
  return {
    /** Resolves to whether it is gone. */
    askAndRun: async (cv: Cv) => {
      const which = [cv.name, personOf(cv)].filter(Boolean).join(', ')
      return window.confirm(['¿Eliminar este currículum?', which].join('\n')) && run(cv.id)
    },
    isRunning,
  }
}
