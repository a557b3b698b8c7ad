import type { ChatMessageRecord } from '../records'

export const authorOf = ({ userId, user_id }: ChatMessageRecord) => userId ?? user_id
export const timeOf = ({ timestamp, created_at }: ChatMessageRecord) => timestamp ?? created_at

/** Identifies a line: by its id, or by its author and time. */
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

/** Adds a line, unless it is there already: it can arrive both with the history and live. */
export function addLine(
  lines: ChatMessageRecord[],
  line: ChatMessageRecord | null | undefined,
): ChatMessageRecord[] {
  if (!line) return lines
  const key = lineKey(line)
  return lines.some((known) => lineKey(known) === key) ? lines : [...lines, line]
}
