import { type ReactNode, useEffect, useRef } from 'react'
import { ChatMessage, type ChatMessageProps } from '@/core/ChatMessage'
import type { WireId } from '@/core/wire'
import { cx } from '@/ui/cx'

export interface ShownMessage extends ChatMessageProps {
  id: WireId
}

/**
 * The messages of any chat, the newest at the end and in sight. The list runs in reverse, so the
 * browser itself keeps the end in place while a keyboard opens or a picture loads.
 */
export function MessageList({
  messages,
  empty,
  children,
}: {
  messages: ShownMessage[]
  /** Shown while there are none. */
  empty: ReactNode
  /** What stands below the last message. */
  children?: ReactNode
}) {
  const list = useRef<HTMLDivElement>(null)
  const newest = messages.at(-1)?.id
  useEffect(() => {
    const timer = setTimeout(() => list.current?.scrollTo({ top: 0 }), 100)
    return () => clearTimeout(timer)
  }, [newest])
  return (
    <div
      ref={list}
      role="log"
      aria-label="Mensajes"
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- scrolled with the keyboard
      tabIndex={0}
      className="flex min-h-0 flex-1 flex-col-reverse overflow-y-auto overscroll-contain scroll-smooth px-4 py-3"
    >
      <div className={cx('grid gap-3', messages.length === 0 && 'my-auto')}>
        {messages.length === 0 && empty}
        {messages.map(({ id, ...message }) => (
          <ChatMessage key={id} {...message} />
        ))}
        {children}
      </div>
    </div>
  )
}
