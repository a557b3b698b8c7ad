import { Button } from '@/ui/Button'
import type { Unsaved } from './useStory'

/** In a victory's panel: whether the result is stored, and the way to send it again. */
export function ResultNote({ unsaved }: { unsaved: Unsaved }) {
  if (!unsaved) return null
  if (unsaved.isSending) return <p role="status">Guardando tu resultado...</p>
  return (
    <div role="alert" className="grid justify-items-center gap-2">
      <p className="text-bad">No se pudo guardar tu resultado.</p>
      <Button look="quiet" onClick={unsaved.sendAgain}>
        Guardar de nuevo
      </Button>
    </div>
  )
}
