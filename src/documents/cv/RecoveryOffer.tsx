import { useState } from 'react'
import { formatDateTime } from '@/core/format'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { Cv } from '../cvRecords'
import type { CvDraft } from './CvDraft'
import { forgetKeptEdits, readKeptEdits } from './keptEdits'

/** Asks about edits that an earlier page left unsaved: the saved CV may be the newer one by now. */
export function RecoveryOffer({ cv, draft }: { cv: Cv; draft: CvDraft }) {
  const [kept] = useState(() => (draft.current().isUnsaved ? null : readKeptEdits(cv)))
  const [isAnswered, setIsAnswered] = useState(false)
  if (!kept) return null

  const answer = (choice: () => void) => () => {
    if (!isAnswered) choice()
    setIsAnswered(true)
  }
  return (
    <Dialog isOpen={!isAnswered} title="Tienes cambios sin guardar">
      <div className="grid gap-3 pb-5 text-soft">
        <p>Si los recuperas, reemplazarán la versión guardada de este CV.</p>
        <ul>
          <li>Cambios en este dispositivo: {formatDateTime(kept.keptAt)}</li>
          {cv.updated_at && <li>Versión guardada: {formatDateTime(cv.updated_at)}</li>}
        </ul>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={answer(() => forgetKeptEdits(cv.id))}>
          Descartar
        </Button>
        <Button
          onClick={answer(() => {
            draft.edit(() => kept.content.cv_data)
            draft.restyle(kept.content.style_config)
          })}
        >
          Recuperar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
