import { lettersClock } from '@/core/dates/venezuela'
import { ContactText } from '@/core/links/ContactText'
import { goTo } from '@/core/links/goTo'
import { Badge } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { MessageActions } from './MessageActions'
import { categoryOf, kindLabel, messageAge, messageFacts, pathOf } from './messages'
import { useInboxChanges } from './useInbox'

const bringIntoSight = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'center' })

/** A message. A press opens its page, and marks it as read unless it asks for something. */
export function MessageRow({
  message,
  isSought,
  onReload,
  onClose,
}: {
  message: InboxMessage
  /** Whether the user came for this message: it may be below twenty newer ones. */
  isSought: boolean
  onReload: () => void
  onClose: () => void
}) {
  const inbox = useInboxChanges()
  const { id, title, content, is_read, created_at } = message
  const path = pathOf(message)
  const { label, sign } = categoryOf(message)
  const facts = messageFacts(message)

  // A press on the row doesn't do what the message asks for: only its button does.
  const isPressable = Boolean(path) || !(is_read || staysUntilDone(message))
  const press = () => {
    if (!isPressable) return
    inbox.markSeen(message)
    if (!path) return
    onClose()
    // `goTo` also closes a form under the inbox, which would hide the page.
    goTo(path)
  }

  return (
    <li
      ref={isSought ? bringIntoSight : undefined}
      className={cx('relative grid gap-3 p-4', !is_read && 'bg-accent/8')}
    >
      <div className="grid grid-cols-1 gap-1">
        <button
          type="button"
          aria-disabled={!isPressable}
          onClick={press}
          // The whole row takes the press, except for its actions, which lie above.
          className="grid gap-1 text-left after:absolute after:inset-0 aria-disabled:cursor-default"
        >
          <span className="flex flex-wrap items-center gap-2 text-note text-soft">
            {!is_read && (
              <span role="img" aria-label="Sin leer" className="size-2 rounded-full bg-accent" />
            )}
            <span>
              {sign} {label}
            </span>
            <Badge>{kindLabel(message)}</Badge>
            <span className="ml-auto text-faint">{messageAge(created_at)}</span>
          </span>
          <span className={cx('wrap-anywhere', is_read ? 'font-medium' : 'font-bold')}>
            {title}
          </span>
        </button>
        {/* Outside the button, which can't contain links: some messages name a phone to call. */}
        <p className="pr-8 wrap-anywhere whitespace-pre-line text-soft">
          <ContactText text={lettersClock(content) ?? ''} />
        </p>
        {facts.length > 0 && (
          <p className="flex flex-wrap gap-x-4 pr-8 font-semibold">
            {facts.map((fact) => (
              <span key={fact}>{fact}</span>
            ))}
          </p>
        )}
      </div>
      <div className="relative mr-10 flex flex-wrap items-center gap-3 justify-self-start empty:hidden">
        <MessageActions {...{ message, onReload, onClose }} />
      </div>
      <div className="absolute right-2 bottom-3">
        <IconButton
          isPlain
          label="Quitar del buzón"
          icon="🗑️"
          onClick={() => void inbox.dismiss(id)}
        />
      </div>
    </li>
  )
}
