import { ArrowDown } from 'lucide-react'
import { Fragment, type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useToday } from '@/core/dates/countdown'
import { formatDay } from '@/core/format'
import type { WireId } from '@/core/wire'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { ChatMessage, type ChatMessageProps } from '../ChatMessage'

export interface ShownMessage extends ChatMessageProps {
  id: WireId
}

/** A line of the user's that the back end hasn't returned yet. */
export interface WaitingMessage extends ShownMessage {
  isOffline: boolean
  isLost: boolean
  onRetry: () => void
  onDrop: () => void
}

/** Within this distance from the end the reader is following the chat, not reading older lines. */
const NEAR_END_PX = 48

/**
 * The messages of any chat, the newest at the end. The list runs in reverse, so the browser itself
 * keeps the end in place while a keyboard opens or a picture loads.
 */
export function MessageList({
  messages,
  waiting = [],
  earlier,
  empty,
  children,
}: {
  messages: ShownMessage[]
  waiting?: WaitingMessage[]
  /** Stands above the first message, to load earlier ones. */
  earlier?: ReactNode
  /** Shown while there are no messages. */
  empty: ReactNode
  /** What stands below the last message. */
  children?: ReactNode
}) {
  const list = useRef<HTMLDivElement>(null)
  const today = useToday()
  const newest = messages.at(-1)
  /** The newest message when the reader scrolled away from the end; null while they are there. */
  const [leftAt, setLeftAt] = useState<{ id?: WireId } | null>(null)
  const showEnd = () => list.current?.scrollTo({ top: 0 })

  const follow = useEffectEvent(() => {
    if (!leftAt || newest?.isOwn || waiting.length > 0) showEnd()
  })
  useEffect(() => follow(), [newest?.id, waiting.length])

  const isEmpty = messages.length + waiting.length === 0
  return (
    <div className="relative flex min-h-0 flex-1 flex-col">
      <div
        ref={list}
        role="log"
        aria-label="Mensajes"
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- scrolled with the keyboard
        tabIndex={0}
        onScroll={({ currentTarget: { scrollTop } }) => {
          const isAway = scrollTop < -NEAR_END_PX
          setLeftAt((held) => (isAway ? (held ?? { id: newest?.id }) : null))
        }}
        className="flex min-h-0 flex-1 flex-col-reverse overflow-y-auto overscroll-contain px-4 py-3"
      >
        {/* Not a grid: browsers lay out all of its rows again for each new line. */}
        <div className={cx('space-y-3', isEmpty && 'my-auto')}>
          {isEmpty && empty}
          <div className="text-center empty:hidden">{earlier}</div>
          {messages.map(({ id, ...message }, index) => (
            <Fragment key={id}>
              <DayLine
                day={formatDay(message.timestamp, today)}
                after={index === 0 ? 'Hoy' : formatDay(messages[index - 1]!.timestamp, today)}
              />
              <ChatMessage {...message} />
            </Fragment>
          ))}
          {waiting.map((message) => (
            <Waiting key={message.id} {...message} />
          ))}
          {children}
        </div>
      </div>
      {leftAt && leftAt.id !== newest?.id && (
        <div className="absolute bottom-3 animate-appear self-center">
          <Button size="small" icon={<ArrowDown />} className="shadow-lg" onClick={showEnd}>
            Mensajes nuevos
          </Button>
        </div>
      )}
    </div>
  )
}

/** A line with the day, because messages only show their hour. */
const DayLine = ({ day, after }: { day: string; after: string }) =>
  day !== '' && day !== after && <div className="text-center text-note text-soft">{day}</div>

const Waiting = ({ id: _id, isOffline, isLost, onRetry, onDrop, ...message }: WaitingMessage) => (
  <div className="grid gap-1">
    <ChatMessage {...message} isOnItsWay={!isLost} />
    {isLost ? (
      <span className="flex items-center justify-end gap-1 text-note text-bad">
        No llegó.
        <Button look="plain" size="small" onClick={onRetry}>
          Reintentar
        </Button>
        <Button look="plain" size="small" onClick={onDrop}>
          Descartar
        </Button>
      </span>
    ) : (
      isOffline && <span className="px-1 text-right text-note text-soft">Esperando conexión…</span>
    )}
  </div>
)
