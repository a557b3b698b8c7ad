import { useQueryClient } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { createRefresher } from '@/core/net/refresher'
import { useReconnection, useSocketEvent } from '@/core/net/socket'
import type { RafflePurchaseRequest } from '../records'
import { roomQueries } from '../roomQueries'

/** One payment comes as one request that grows by a number at a time, each with its photo: on a slow line, late. */
const MAY_GROW_MS = 3 * 60_000

/**
 * Reads an open list of requests again when its host gets a message about a new one. Other events
 * leave it alone: it holds a photo of each payment.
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
  // Also as the list opens: whoever was told elsewhere comes while further numbers are on their way.
  useEffect(noteGrowth, [listed])
  const onNews = () => {
    noteGrowth()
    refresher.soon()
  }
  useSocketEvent('notification', onNews)
  // Its host has often been in the bank's app, to see who has paid.
  useReconnection(onNews)
  useSocketEvent('raffle:number_reserved', () => {
    if (Date.now() - grewAt.current < MAY_GROW_MS) refresher.soon()
  })
}
