import { type ReactNode, useState } from 'react'
import type { ChatMessageProps } from '@/core/ChatMessage'
import { useAuth } from '@/core/session'
import { type Emission, useSocket, useSocketEvent } from '@/core/socket'
import { sameId } from '@/core/wire'
import type { ChatMessageRecord } from '../records'
import { addLine, historyLines, lineKey } from '../messages/lines'
import { MessageForm } from '../messages/MessageForm'
import { MessageList } from '../messages/MessageList'

/**
 * The lines of one family of chat events while it is shown: its history, then each new line once.
 * The user's own lines come back from the back end like everybody else's.
 */
export function useSocketLines(family: string) {
  const [lines, setLines] = useState<ChatMessageRecord[]>([])
  const add = (line: ChatMessageRecord | null) => setLines((held) => addLine(held, line))
  useSocketEvent(`${family}:history`, (payload) => setLines(historyLines(payload)))
  useSocketEvent(`${family}:chat_message`, add)
  return { lines, add, clear: () => setLines([]) }
}

export const ChatTitle = ({
  title,
  subtitle,
  action,
}: {
  title: ReactNode
  subtitle?: ReactNode
  action?: ReactNode
}) => (
  <div className="flex min-h-15 items-center gap-3 border-b border-line px-4 py-2">
    <div className="min-w-0 flex-1">
      <h2 className="line-clamp-2 text-section">{title}</h2>
      {subtitle && <p className="truncate text-note text-soft">{subtitle}</p>}
    </div>
    {action}
  </div>
)

/** A chat that runs over the socket alone: heading, lines and the field to write in. */
export function SocketChat({
  title,
  subtitle,
  action,
  empty,
  placeholder,
  lines,
  bubbleOf,
  canWrite,
  isWaiting,
  toEmission,
  onSent,
  children,
}: {
  title: string
  subtitle: string
  action?: ReactNode
  empty: ReactNode
  placeholder: string
  lines: ChatMessageRecord[]
  /** How this chat's lines differ from a plain one that names its author. */
  bubbleOf?: (line: ChatMessageRecord) => ChatMessageProps
  canWrite: boolean
  isWaiting?: boolean
  toEmission: (message: string) => Emission
  onSent?: () => void
  children?: ReactNode
}) {
  const { user } = useAuth()
  const { socket } = useSocket()
  const [text, setText] = useState('')
  const send = (message: string) => {
    if (!socket) return
    socket.emit(...toEmission(message))
    setText('')
    onSent?.()
  }
  return (
    <>
      <ChatTitle {...{ title, subtitle, action }} />
      <MessageList
        empty={empty}
        messages={lines.map((line) => ({
          id: lineKey(line),
          username: line.username,
          message: line.message,
          timestamp: line.timestamp ?? line.created_at,
          isOwn: user !== null && sameId(line.userId ?? line.user_id, user.id),
          ...bubbleOf?.(line),
        }))}
      >
        {children}
      </MessageList>
      <MessageForm
        limit={500}
        isDisabled={!canWrite}
        onText={setText}
        onSend={send}
        {...{ placeholder, text, isWaiting }}
      />
    </>
  )
}
