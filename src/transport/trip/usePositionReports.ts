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
 * Reports this device's position to the other person of one trip, until `stop` or the screen closes.
 * @param isOwn for a driver: whether the device is with them at a position
 */
export function usePositionReports(isOwn?: (position: PositionReport) => boolean) {
  const [trackedRequestId, setTracked] = useState<string | null>(null)
  const [isSending, setIsSending] = useState(false)
  const mayTell = useEffectEvent((position: PositionReport) => !isOwn || isOwn(position))
  const sayLost = useEffectEvent(() => {
    // Drivers look at the road, so they see this longer: their passenger can't follow them any more.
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
          // After any other failure the next position is enough.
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
    /** Starts reporting for a request, in place of another one. If it is the same, nothing changes. */
    start(requestId: string) {
      if (hasGeolocation()) setTracked(requestId)
      else toast.error('Este dispositivo no soporta geolocalización.')
    },
    stop: () => setTracked(null),
  }
}
