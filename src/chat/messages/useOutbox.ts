import { useEffect, useState } from 'react'
import { backendDate } from '@/core/dates/backendClock'
import { rowsOf, record, asText } from '@/core/kept'
import { useSocket, useSocketEvent } from '@/core/net/socket'
import { randomId } from '@/core/numbers'
import { privateDraft } from '@/core/session/privateDraft'
import { useAuth } from '@/core/session/session'
import { lineKey } from './lines'
import type { ChatFamily, SocketLines } from './useSocketLines'
import { withoutArrived, type WrittenLine } from './writtenLines'

export const writtenLines = rowsOf(
  record<WrittenLine>({ id: asText, message: asText, writtenAt: asText }),
)

/**
 * Sends a chat's lines, each with `address`, and keeps them in this tab until they have come back.
 * The socket itself keeps lines that are written offline, but loses those that it was just sending.
 */
export function useOutbox(family: ChatFamily, address: object, { lines, readOn }: SocketLines) {
  const { user } = useAuth()
  const { socket, connected } = useSocket()
  const event = `${family}:chat_message`
  const draftName = `chat:${family}:${JSON.stringify(address)}`
  const [written, setWritten] = useState(
    () => privateDraft(draftName, writtenLines, 'session').read() ?? [],
  )
  const waiting = withoutArrived(written, lines, user?.id)
  if (waiting !== written) setWritten(waiting)
  useEffect(
    () =>
      privateDraft(draftName, writtenLines, 'session').write(waiting.length > 0 ? waiting : null),
    [draftName, waiting],
  )

  // The error doesn't name its line, so all waiting ones are marked. Accepted ones come back all the same.
  useSocketEvent(`${family}:error`, () =>
    setWritten((held) => held.map((line) => ({ ...line, isRefused: true }))),
  )

  const newest = lines.at(-1)
  return {
    waiting: waiting.map((line) => ({
      ...line,
      /** It was refused, or is missing in the history that was read since its connection ended. */
      isLost: line.isRefused || (readOn !== undefined && line.sentOn !== readOn),
      isOffline: !connected,
    })),
    send: (message: string) => {
      const sentOn = socket?.connected ? socket.id : undefined
      socket?.emit(event, { ...address, message })
      const writtenAt = backendDate().toISOString()
      const after = newest && lineKey(newest)
      setWritten((held) => [...held, { id: randomId(), message, writtenAt, after, sentOn }])
    },
    drop: (id: string) => setWritten((held) => held.filter((line) => line.id !== id)),
  }
}
