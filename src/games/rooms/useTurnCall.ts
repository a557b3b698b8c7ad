import { useEffect } from 'react'
import { uncoverPage } from '@/core/device/arrivals'
import { useIsHidden } from '@/ui/overlays/closeRequests'
import { toast } from '@/ui/overlays/toast'

const CALL = 'own-turn'

/** Says over the room's chat that its player is to move: their time would run out below it, and the stake be gone. */
export function useTurnCall(isMyTurn: boolean, text = '¡Es tu turno!'): void {
  const isHidden = useIsHidden()
  const isCalled = isMyTurn && isHidden
  useEffect(() => {
    if (!isCalled) return
    const action = { label: 'Jugar', onClick: uncoverPage }
    toast.success(text, { id: CALL, duration: Infinity, action })
    return () => toast.dismiss(CALL)
  }, [isCalled, text])
}
