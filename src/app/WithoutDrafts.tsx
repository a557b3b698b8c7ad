import { useEffect, useState } from 'react'
import {
  areDraftsAside,
  bringDraftsBack,
  SAME_CRASH_MS,
  setDraftsAside,
} from '@/core/session/draftsAside'
import { readStored, writeStored } from '@/core/storage'
import { Button } from '@/ui/Button'

const CRASHED_AT = 'tq_crashed_at'

/** Whether the page had crashed right before it was reloaded. */
function hasComeBack(): boolean {
  const crashedAt = Number(readStored(CRASHED_AT, 'session'))
  return crashedAt < performance.timeOrigin && Date.now() - crashedAt < SAME_CRASH_MS
}

/**
 * Offers to go on without drafts after a repeated crash, as one of them may be the cause. If the
 * page crashes without them too, they are restored.
 */
export function WithoutDrafts() {
  const [wereAside] = useState(areDraftsAside)
  const [isOffered] = useState(() => hasComeBack() && !wereAside)
  useEffect(() => {
    if (wereAside) bringDraftsBack()
    writeStored(CRASHED_AT, Date.now(), 'session')
  }, [wereAside])
  const leaveThem = () => {
    setDraftsAside()
    window.location.reload()
  }
  return (
    isOffered && (
      <>
        <p>¿Sigue el error? Puede venir de tu carrito o de algo que dejaste a medias.</p>
        <Button look="quiet" onClick={leaveThem}>
          Seguir sin carrito ni borradores
        </Button>
      </>
    )
  )
}
