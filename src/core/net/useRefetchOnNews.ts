import { useReconnection, useSocketEvent } from './socket'

/**
 * Reads a list again with each message in the inbox: messages tell a buyer how an order goes on.
 */
export function useRefetchOnNews({ refetch }: { refetch: () => Promise<unknown> }): void {
  useSocketEvent('notification', () => void refetch())
  useReconnection(() => void refetch())
}
