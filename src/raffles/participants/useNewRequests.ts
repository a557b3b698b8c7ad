import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { createRefresher } from '@/core/net/refresher'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import { roomQueries } from '../roomQueries'

/** One payment comes as one request that grows by a number at a time: up to fifty, each with its photo. */
const MAY_GROW_MS = 3 * 60_000

/**
 * Reads an open list of requests again when its host gets a message about a new one. Other events
 * leave it alone: it holds a photo of each payment.
 */
export function useNewRequests(code: string): void {
  const queryClient = useQueryClient()
  const { queryKey } = roomQueries.participants(code)
  const [refresher] = useState(() =>
    createRefresher(() => queryClient.invalidateQueries({ queryKey }), { isOnlySeen: true }),
  )
  useEffect(() => refresher.cancel, [refresher])
  // Whoever was told elsewhere opens the list while the payment's further numbers are on their way.
  const [openedAt] = useState(Date.now)
  const toldAt = useRef(openedAt)
  const onNews = () => {
    toldAt.current = Date.now()
    refresher.soon()
  }
  useSocketEvent('notification', onNews)
  // Its host has often been in the bank's app, to see who has paid.
  useReconnection(onNews)
  useSocketEvent('raffle:number_reserved', () => {
    if (Date.now() - toldAt.current < MAY_GROW_MS) refresher.soon()
  })
}
