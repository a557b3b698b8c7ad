/*
 * Joins received lines, unsent lines and the draft into one chat view that the bot, room, ride and
 * public chats share. Lines arrive through `chat`, and what the user sends goes through the
 * outbox, whose waiting entries are drawn by the same `toShown` as the received ones. The caller
 * adds the differences: who may write, how a bubble looks and what address goes with a line.
 */
import type { ReactNode } from 'react'
import { SignInLink } from '@/accounts/SignInLink'
import { useSocket } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { draftKey } from '@/core/session/storedSession'
import { sameId } from '@/core/wire'
import { PageSpinner } from '@/ui/Spinner'
import type { ChatMessageProps } from '../ChatMessage'
import { useUnsentText } from '../conversations/useUnsentText'
import { authorOf, lineKey, timeOf } from '../messages/lines'
import { MessageForm } from '../messages/MessageForm'
import { MessageList } from '../messages/MessageList'
import { useOutbox } from '../messages/useOutbox'
import type { ChatFamily, SocketLines } from '../messages/useSocketLines'
import type { ChatMessageRecord } from '../records'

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

/** A chat that works only over the socket: heading, lines and the field to write in. */
export function SocketChat({
  title,
  subtitle,
  action,
  empty,
  placeholder,
  chat,
  bubbleOf,
  canWrite,
  isWaiting,
  family,
  address,
  onSent,
  children,
}: {
  title: string
  subtitle: string
  action?: ReactNode
  empty: ReactNode
  placeholder: string
  chat: SocketLines
  /** How a line is shown, if not as a plain one with its author's name. */
  bubbleOf?: (line: ChatMessageRecord) => ChatMessageProps
  canWrite: boolean
  isWaiting?: boolean
  family: ChatFamily
  /** Sent with each line: who writes, and where. */
  address: object
  /**
   * Runs on a retry as well as on a first send.
   */
  onSent?: () => void
  children?: ReactNode
}) {
  const { user } = useAuth()
  const { socket, connected } = useSocket()
  const outbox = useOutbox(family, address, chat)
  // The address is part of the key, so each ride or room has its own draft: `{ requestId: 'r1' }`
  // gives `line:transport:{"requestId":"r1"}`. Another order of its properties, or a new one,
  // gives another key, and a draft under the old key is no longer found.
  const [text, setText] = useUnsentText(draftKey(`line:${family}:${JSON.stringify(address)}`))
  const send = (message: string) => {
    outbox.send(message)
    onSent?.()
  }
  // `bubbleOf` is spread last, so it can override any value above it, `isOwn` included. Without a
  // user no line is own.
  const toShown = (line: ChatMessageRecord) => ({
    username: line.username,
    message: line.message,
    timestamp: timeOf(line),
    isOwn: user !== null && sameId(authorOf(line), user.id),
    ...bubbleOf?.(line),
  })
  return (
    <>
      <ChatTitle {...{ title, subtitle, action }} />
      <MessageList
        // Without a connection it isn't known whether there are lines.
        empty={user && !connected ? <PageSpinner /> : empty}
        messages={chat.lines.map((line) => ({ id: lineKey(line), ...toShown(line) }))}
        waiting={outbox.waiting.map(({ id, message, writtenAt, isLost, isOffline }) => ({
          id,
          ...toShown({ userId: user?.id, username: user?.username, message, timestamp: writtenAt }),
          isLost,
          isOffline,
          // The lost entry is dropped before its text is sent as a new one, or the same message
          // would be listed twice.
          onRetry: () => {
            outbox.drop(id)
            send(message)
          },
          onDrop: () => outbox.drop(id),
        }))}
      >
        {children}
      </MessageList>
      {!user && (
        <p className="flex items-center justify-between gap-3 px-4 pb-3 text-note text-soft *:shrink-0">
          Para leer y escribir necesitas tu cuenta.
          <SignInLink size="small" />
        </p>
      )}
      <MessageForm
        limit={500}
        isDisabled={!canWrite}
        onText={setText}
        onSend={(message) => {
          // Returning before `setText('')` keeps the typed text when there is no socket. With a
          // socket that has lost its connection, the message still goes to the outbox and shows as
          // waiting.
          if (!socket) return
          send(message)
          setText('')
        }}
        {...{ placeholder, text, isWaiting }}
      />
    </>
  )
}
