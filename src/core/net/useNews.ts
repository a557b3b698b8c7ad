import { useReconnection, useSocketEvent } from './socket'

/** Reads a list again with each message: a store tells its buyer the steps of an order that way. */
export function useNews({ refetch }: { refetch: () => Promise<unknown> }): void {
  useSocketEvent('notification', () => void refetch())
  useReconnection(() => void refetch())
}
