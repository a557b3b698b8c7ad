import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { activeCvs, CVS, SELECTED_CV, selectedCv } from './cvQueries'
import { type Cv, personOf } from './cvRecords'

const INVOICE_QUESTION =
  'Las tiendas donde compres verán este CV, con su cédula y dirección. ¿Continuar?'

/** Many write those of their family, too. */
const which = (cv: Cv) => [cv.name, personOf(cv)].filter(Boolean).join(', ')

/** Asks first, as it can't be taken back. */
export function useSelectCvForInvoice() {
  const { run, isRunning } = useWrite({
    // Whoever read that it failed would think that no store sees their cédula.
    send: (cv_id: WireId) =>
      orFoundInPlace<unknown>(http.post(SELECTED_CV, { cv_id }), async () =>
        sameId((await storedNow(selectedCv))?.id, cv_id),
      ),
    refreshes: [CVS],
    success: 'CV aplicado para factura',
    failure: 'Error al seleccionar CV',
  })
  return {
    askAndRun: (cv: Cv) =>
      void (window.confirm([INVOICE_QUESTION, which(cv)].join('\n')) && run(cv.id)),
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
    askAndRun: async (cv: Cv) =>
      window.confirm(['¿Eliminar este currículum?', which(cv)].join('\n')) && run(cv.id),
    isRunning,
  }
}
