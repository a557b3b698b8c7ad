import { sameId, type WireId } from '@/core/wire'
import type { ChatMessageRecord } from '../records'
import { authorOf, lineKey, timeOf } from './lines'

/** What the user wrote in a chat over the socket, for as long as nothing shows that it arrived. */
export interface WrittenLine {
  id: string
  message: string
  writtenAt: string
  /** The newest line that was there before it. */
  after?: string
  /** The connection that took it; none while there was none. */
  sentOn?: string
  isRefused?: boolean
}

/** The wire has no id for a written line, so its copy is known by author, text and place. */
function isCopyOf(written: WrittenLine, line: ChatMessageRecord, userId: WireId | undefined) {
  const author = authorOf(line)
  const isByUser = !line.isBot && (author === undefined || sameId(author, userId))
  // Who says "hola" every day has an older one in the history; clocks differ by less than an hour.
  const isOld = Date.parse(timeOf(line) ?? '') < Date.parse(written.writtenAt) - 3_600_000
  return isByUser && !isOld && line.message === written.message
}

/** Takes out what has come back among the chat's lines; the same array when nothing has. */
export function withoutArrived(
  written: WrittenLine[],
  lines: ChatMessageRecord[],
  userId: WireId | undefined,
): WrittenLine[] {
  /** Where the last copy of each text stands: who wrote it twice waits for two. */
  const copies = new Map<string, number>()
  const rest: WrittenLine[] = []
  for (const one of written) {
    const known = lines.findIndex((line) => lineKey(line) === one.after)
    const start = Math.max(known, copies.get(one.message) ?? -1) + 1
    const place = lines.findIndex((line, index) => index >= start && isCopyOf(one, line, userId))
    if (place >= 0) copies.set(one.message, place)
    else rest.push(start > 0 ? { ...one, after: lineKey(lines[start - 1]!) } : one)
  }
  return rest.length < written.length ? rest : written
}
