import { sameId, type WireId } from '@/core/wire'
import type { ChatMessageRecord } from '../records'
import { authorOf, lineKey, timeOf } from './lines'

/** A line that the user has written in a chat over the socket, until it has come back. */
export interface WrittenLine {
  id: string
  message: string
  writtenAt: string
  /** The newest line before it. */
  after?: string
  /** The connection that sent it; absent if it was written offline. */
  sentOn?: string
  isRefused?: boolean
}

/**
 * Whether a chat's line is this one come back. Lines are sent without an id, so it is
 * recognised by author, text and place.
 */
function isCopyOf(written: WrittenLine, line: ChatMessageRecord, userId: WireId | undefined) {
  const author = authorOf(line)
  const isByUser = !line.isBot && (author === undefined || sameId(author, userId))
  // The same text from an earlier day doesn't count. Clocks differ by less than an hour.
  const isOld = Date.parse(timeOf(line) ?? '') < Date.parse(written.writtenAt) - 3_600_000
  return isByUser && !isOld && line.message === written.message
}

/** Removes the lines that have come back. Returns the same array if none has. */
export function withoutArrived(
  written: WrittenLine[],
  lines: ChatMessageRecord[],
  userId: WireId | undefined,
): WrittenLine[] {
  /** The position of each text's last copy: a text that was written twice needs two. */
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
