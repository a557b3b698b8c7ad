import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { activeCvs, CVS, SELECTED_CV, selectedCv } from './cvQueries'
import { type Cv, personOf } from './cvRecords'

const INVOICE_QUESTION =
  'Las tiendas donde compres verán este CV, con su cédula y dirección. ¿Continuar?'

/** The title and the person: many people also write their family's CVs. */
const which = (cv: Cv) => [cv.name, personOf(cv)].filter(Boolean).join(', ')

/** Asks first, as it can't be undone. */
export function useSelectCvForInvoice() {
  const { run, isRunning } = useWrite({
    // After a lost answer the selection is read: people must know whether stores see their ID.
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

/** Asks first and names the CV: it may be an hour's work. */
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
    /** Resolves to whether the CV was deleted. */
    askAndRun: async (cv: Cv) =>
      window.confirm(['¿Eliminar este currículum?', which(cv)].join('\n')) && run(cv.id),
    isRunning,
  }
}
