import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { createRefresher } from '@/core/net/refresher'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import type { RafflePurchaseRequest } from '../records'
import { roomQueries } from '../roomQueries'

/**
 * A request grows by one number at a time, each sent with its photo. On a slow line that takes
 * minutes.
 */
const MAY_GROW_MS = 3 * 60_000

/**
 * Reads an open list of requests again when its host gets a message about a new one. Other events
 * don't: the list holds a photo of each payment.
 */
export function useNewRequests(code: string, listed: RafflePurchaseRequest[] | undefined): void {
  const queryClient = useQueryClient()
  const { queryKey } = roomQueries.participants(code)
  const [refresher] = useState(() =>
    createRefresher(() => queryClient.invalidateQueries({ queryKey }), { isOnlySeen: true }),
  )
  useEffect(() => refresher.cancel, [refresher])
  const grewAt = useRef(0)
  const noteGrowth = () => {
    grewAt.current = Date.now()
  }
  // Also when the list opens: a request that the host has heard of elsewhere may still be growing.
  useEffect(noteGrowth, [listed])
  const onNews = () => {
    noteGrowth()
    refresher.soon()
  }
  useSocketEvent('notification', onNews)
  // The connection is often lost while the host looks for payments in the bank's application.
  useReconnection(onNews)
  useSocketEvent('raffle:number_reserved', () => {
    if (Date.now() - grewAt.current < MAY_GROW_MS) refresher.soon()
  })
}
