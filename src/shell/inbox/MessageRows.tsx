/*
 * Renders only the beginning of the list and lengthens it as the reader scrolls. One count decides
 * how many messages become rows: it jumps ahead to include the sought one, and grows by steps when
 * an observed strip at the list's end comes into view.
 */
import { startTransition, useEffect, useRef, useState } from 'react'
import { eachAlone } from '@/ui/lists/eachAlone'
import { List } from '@/ui/lists/List'
import type { InboxMessage } from '../records'
import { MessageRow } from './MessageRow'

/** The rows that fill a phone's screen. */
const FIRST_ROWS = 4
const FURTHER_ROWS = 12

/** Any number of messages: first those in sight, and more whenever the reader nears the end. */
export function MessageRows({
  messages,
  sought,
  onReload,
  onClose,
}: {
  messages: InboxMessage[]
  sought: string
  onReload: () => void
  onClose: () => void
}) {
  const [count, setCount] = useState(FIRST_ROWS)
  const place = messages.findIndex(({ id }) => id === sought)
  // Set while rendering, so the sought row is there to be scrolled to. At index 19 the count
  // becomes 20; an id that isn't found gives -1 and changes nothing.
  if (place >= count) setCount(place + 1)
  const lastStretch = useRef<HTMLDivElement>(null)
  const hasMore = messages.length > count
  useEffect(() => {
    if (!hasMore) return
    const observer = new IntersectionObserver((entries) => {
      // Each new count makes a new observer, which reports at once: if the strip is still in view,
      // the list grows again without a scroll.
      if (entries.at(-1)?.isIntersecting) startTransition(() => setCount(count + FURTHER_ROWS))
    })
    observer.observe(lastStretch.current!)
    return () => observer.disconnect()
  }, [hasMore, count])

  return (
    <div className="relative">
      <List label="Mensajes">
        {messages
          .slice(0, count)
          .map(
            eachAlone((message) => (
              <MessageRow
                key={message.id}
                isSought={message.id === sought}
                {...{ message, onReload, onClose }}
              />
            )),
          )}
      </List>
      <div
        ref={lastStretch}
        className="pointer-events-none absolute bottom-0 h-[min(100%,100rem)] w-px"
      />
    </div>
  )
}
