import { ALL_KNOW_MS } from './queryClient'
import { useReconnection, useSocketEvent } from './socket'

type Refetch = (options?: { cancelRefetch: boolean }) => Promise<unknown>

/** Reads a list again with each message in the inbox: a store tells its buyer the steps of an order that way. */
export function useRefetchOnNews({ refetch }: { refetch: Refetch }): void {
  useSocketEvent('notification', () => {
    void refetch()
    // The first answer may come from a server that hasn't heard of it yet.
    setTimeout(() => void refetch({ cancelRefetch: false }), ALL_KNOW_MS)
  })
  useReconnection(() => void refetch())
}
