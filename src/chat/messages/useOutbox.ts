import { useState } from 'react'
import { useSocket, useSocketEvent } from '@/core/net/socket'
import type { ChatFamily } from './useSocketLines'

/**
 * Sends a chat's lines, each with `address`. Without a connection the socket keeps them until it
 * has one, also over a closed chat; meanwhile they are `waiting`.
 */
export function useOutbox(family: ChatFamily, address: object) {
  const { socket } = useSocket()
  const event = `${family}:chat_message`
  const keptBySocket = (): string[] =>
    (socket?.sendBuffer ?? [])
      .map(({ data }) => data as [string, { message: string }])
      .filter(([name]) => name === event)
      .map(([, { message, ...to }]) => ({ message, to: JSON.stringify(to) }))
      .filter(({ to }) => to === JSON.stringify(address))
      .map(({ message }) => message)

  const [waiting, setWaiting] = useState(keptBySocket)
  const update = () => setWaiting(keptBySocket())
  // They leave with the new connection; what comes back first takes their place.
  useSocketEvent(`${family}:history`, update)
  useSocketEvent(event, update)
  useSocketEvent(`${family}:error`, update)

  const send = (message: string) => {
    socket?.emit(event, { ...address, message })
    update()
  }
  return { waiting, send }
}
