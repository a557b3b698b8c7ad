import { lettersClock } from '@/core/dates/venezuela'
import { goTo } from '@/core/device/arrivals'
import { ContactText } from '@/core/links/ContactText'
import { Badge } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import type { InboxMessage } from '../records'
import { staysUntilDone } from '../untilDone'
import { MessageActions } from './MessageActions'
import { categoryOf, kindLabel, messageAge, messageFacts, pathOf } from './messages'
import { useInboxChanges } from './useInbox'

const bringIntoSight = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'center' })

/** A message. Pressing it marks it read, unless it still waits for something, and leads to what it is about. */
export function MessageRow({
  message,
  isSought,
  onReload,
  onClose,
}: {
  message: InboxMessage
  /** Its reader was called to it: it may lie below twenty that have come since. */
  isSought: boolean
  onReload: () => void
  onClose: () => void
}) {
  const inbox = useInboxChanges()
  const { id, title, content, is_read, created_at } = message
  const path = pathOf(message)
  const { label, sign } = categoryOf(message)
  const facts = messageFacts(message)

  // "Haz clic para aceptarla" means the button: a press beside it took the mark, and nobody was paid.
  const isPressable = Boolean(path) || !(is_read || staysUntilDone(message))
  const press = () => {
    if (!isPressable) return
    inbox.markSeen(message)
    if (!path) return
    onClose()
    // The inbox may have been opened over a form, which would hide the page without a word.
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
          // The whole row takes the press; its actions lie above.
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
        {/* Beside the button, which can hold no link: some messages name whom to call. */}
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
