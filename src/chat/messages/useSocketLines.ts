import { useState } from 'react'
import { useSocketEvent } from '@/core/net/socket'
import type { ChatMessageRecord } from '../records'
import { addLine, historyLines } from './lines'

/** What the events of a chat over the socket begin with. */
export type ChatFamily = 'global' | 'anonymous' | 'jov' | 'room' | 'transport'

/**
 * The lines of one family of chat events: its history, then each new line once. The user's own
 * lines come back from the back end like everybody else's. Another `place` begins without lines.
 */
export function useSocketLines(family: ChatFamily, place?: string) {
  const [lines, setLines] = useState<ChatMessageRecord[]>([])
  const [lastPlace, setLastPlace] = useState(place)
  if (place !== lastPlace) {
    setLastPlace(place)
    setLines([])
  }
  const add = (line: ChatMessageRecord | null) => setLines((held) => addLine(held, line))
  useSocketEvent(`${family}:history`, (payload) => setLines(historyLines(payload)))
  useSocketEvent(`${family}:chat_message`, add)
  return { lines, add, clear: () => setLines([]) }
}
