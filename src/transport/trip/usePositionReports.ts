import { useEffect, useEffectEvent, useState } from 'react'
import { moneyMoved } from '@/core/money/balance'
import { statusOf } from '@/core/net/failures'
import { readAgain } from '@/core/net/queryClient'
import { hasGeolocation } from '@/core/places/devicePosition'
import { toast } from '@/ui/overlays/toast'
import { transportOperations } from '../operations'
import { REQUESTS } from '../readRequests'
import type { PositionReport } from '../records'
import { watchPosition } from './watchPosition'

const TRIP_IS_OVER = 409

/**
 * Tells the other person of one trip where this device is, until `stop` or the screen closes.
 * @param isOwn for a driver: whether a position counts for who has this device
 */
export function usePositionReports(isOwn?: (position: PositionReport) => boolean) {
  const [trackedRequestId, setTracked] = useState<string | null>(null)
  const [isSending, setIsSending] = useState(false)
  const mayTell = useEffectEvent((position: PositionReport) => !isOwn || isOwn(position))
  const sayLost = useEffectEvent(() => {
    // A driver whom nobody can follow may drive for nothing, and looks at the road.
    toast.error('No se pudo obtener tu ubicación', { duration: isOwn && 10_000 })
  })

  useEffect(() => {
    if (!trackedRequestId) return
    const end = () => setTracked((id) => (id === trackedRequestId ? null : id))
    const endedElsewhere = () => {
      end()
      readAgain([REQUESTS])
      void moneyMoved()
    }
    return watchPosition(
      (position) => {
        if (!mayTell(position)) return
        setIsSending(true)
        void transportOperations
          .reportPosition(trackedRequestId, position)
          // Any other failure is made good by the next position.
          .catch((error: unknown) => statusOf(error) === TRIP_IS_OVER && endedElsewhere())
          .finally(() => setIsSending(false))
      },
      (mayReturn) => {
        if (!mayReturn) end()
        sayLost()
      },
    )
  }, [trackedRequestId])

  return {
    trackedRequestId,
    isSending,
    /** Takes the place of another request's watch; this one's own goes on as it is. */
    start(requestId: string) {
      if (hasGeolocation()) setTracked(requestId)
      else toast.error('Este dispositivo no soporta geolocalización.')
    },
    stop: () => setTracked(null),
  }
}
