import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { createRefresher } from '@/core/net/refresher'
import { useSocketEvent } from '@/core/net/socket'
import { roomQueries } from '../roomQueries'

/** One payment comes as one request that grows by a number at a time. */
const MAY_GROW_MS = 60_000

/**
 * Reads an open list of requests again when its host gets a message about a new one. Other events
 * leave it alone: it holds a photo of each payment.
 */
export function useNewRequests(code: string): void {
  const queryClient = useQueryClient()
  const { queryKey } = roomQueries.participants(code)
  const [refresher] = useState(() =>
    createRefresher(() => queryClient.invalidateQueries({ queryKey })),
  )
  useEffect(() => refresher.cancel, [refresher])
  const toldAt = useRef(0)
  useSocketEvent('notification', () => {
    toldAt.current = Date.now()
    refresher.soon()
  })
  useSocketEvent('raffle:number_reserved', () => {
    if (Date.now() - toldAt.current < MAY_GROW_MS) refresher.soon()
  })
}
