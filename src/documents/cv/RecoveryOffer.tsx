import { useState } from 'react'
import { formatDateTime } from '@/core/format'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import type { Cv } from '../cvRecords'
import { type CvDraft, laidOver } from './CvDraft'
import { forgetKeptEdits, readKeptEdits } from './keptEdits'

/**
 * Asks whether to restore edits that an earlier page left unsaved. The saved CV may be newer by
 * now.
 */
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
        <p>Si los recuperas, reemplazarán solo esas partes de la versión guardada.</p>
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
            // Only the edited parts are restored: the rest may have been changed on another device.
            const now = laidOver(draft.current().content, kept.content, kept.over)
            draft.edit(() => now.cv_data)
            draft.restyle(now.style_config)
          })}
        >
          Recuperar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
