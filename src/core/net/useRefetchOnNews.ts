import { useReconnection, useSocketEvent } from './socket'

/** Reads a list again with each message in the inbox: a store tells its buyer the steps of an order that way. */
export function useRefetchOnNews({ refetch }: { refetch: () => Promise<unknown> }): void {
  useSocketEvent('notification', () => void refetch())
  useReconnection(() => void refetch())
}
