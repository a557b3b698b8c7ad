import { useState } from 'react'
import { useSocket, useSocketEvent } from '@/core/net/socket'
import type { ChatMessageRecord } from '../records'
import { addLine, historyLines } from './lines'

/** The first part of the names of a chat's socket events. */
export type ChatFamily = 'global' | 'anonymous' | 'jov' | 'room' | 'transport'

export interface SocketLines {
  lines: ChatMessageRecord[]
  /** The connection over which the history came; undefined once that has ended. */
  readOn: string | undefined
}

/**
 * The lines of one family of chat events: its history, then each new line once. The user's own
 * lines come back from the back end like all others. A new `place` begins without lines.
 */
export function useSocketLines(family: ChatFamily, place?: string) {
  const { socket } = useSocket()
  const [lines, setLines] = useState<ChatMessageRecord[]>([])
  const [readOn, setReadOn] = useState<string>()
  const [lastPlace, setLastPlace] = useState(place)
  if (place !== lastPlace) {
    setLastPlace(place)
    setLines([])
  }
  const add = (line: ChatMessageRecord | null) => setLines((held) => addLine(held, line))
  useSocketEvent(`${family}:history`, (payload) => {
    setLines(historyLines(payload))
    setReadOn(socket?.id)
  })
  useSocketEvent('disconnect', () => setReadOn(undefined))
  useSocketEvent(`${family}:chat_message`, add)
  return { lines, readOn, add, clear: () => setLines([]) }
}
