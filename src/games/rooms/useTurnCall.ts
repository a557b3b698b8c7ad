import { useEffect, useEffectEvent } from 'react'
import { callFromHidden } from '@/core/device/callFromHidden'
import { uncoverPage } from '@/core/links/goTo'
import { useAuth } from '@/core/session/session'
import { useIsHidden } from '@/ui/overlays/layers'
import { toast } from '@/ui/overlays/toast'

const CALL = 'own-turn'

/**
 * Tells a player that it is their turn, over a chat that covers the game or while the phone shows
 * another application. A missed turn may cost the stake.
 */
export function useTurnCall(isMyTurn: boolean, text = '¡Es tu turno!'): void {
  const userId = useAuth().user?.id
  const callBack = useEffectEvent(() => callFromHidden(userId, `Tu partida te espera. ${text}`))
  useEffect(() => {
    if (isMyTurn) callBack()
  }, [isMyTurn])

  const isHidden = useIsHidden()
  const isCalled = isMyTurn && isHidden
  useEffect(() => {
    if (!isCalled) return
    const action = { label: 'Jugar', onClick: uncoverPage }
    toast.success(text, { id: CALL, duration: Infinity, action })
    return () => toast.dismiss(CALL)
  }, [isCalled, text])
}
