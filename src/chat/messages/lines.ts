import type { ChatMessageRecord } from '../records'

export const authorOf = ({ userId, user_id }: ChatMessageRecord) => userId ?? user_id
export const timeOf = ({ timestamp, created_at }: ChatMessageRecord) => timestamp ?? created_at

/** What tells two lines apart: their id, else who wrote them and when. */
export function lineKey(line: ChatMessageRecord): string {
  const said = `${authorOf(line) ?? 'global'}:${timeOf(line) ?? line.message}`
  return String(line.id ?? line.message_id ?? said)
}

/** The lines of a history event, which comes as a list or as { messages: list }. */
export function historyLines(payload: unknown): ChatMessageRecord[] {
  const list = Array.isArray(payload)
    ? payload
    : (payload as { messages?: unknown } | null | undefined)?.messages
  if (!Array.isArray(list)) return []
  return (list as ChatMessageRecord[]).reduce(addLine, [])
}

/** The same line can arrive with the history and live; it is shown once. */
export function addLine(
  lines: ChatMessageRecord[],
  line: ChatMessageRecord | null | undefined,
): ChatMessageRecord[] {
  if (!line) return lines
  const key = lineKey(line)
  return lines.some((known) => lineKey(known) === key) ? lines : [...lines, line]
}
