import { ChevronRight, X } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { useNow } from '@/core/dates/countdown'
import { asText, rowsOf } from '@/core/kept'
import { goTo } from '@/core/links/goTo'
import { type News, useMattersOnScreen, useSaidNews } from '@/core/screens/news'
import { onceShown } from '@/core/screens/onceShown'
import { privateDraft } from '@/core/session/privateDraft'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import type { InboxMessage } from '../records'
import { isCall, saidUntil } from './kinds'
import { pathOf } from './messages'
import { useInboxChanges } from './useInbox'

const takenAway = () => privateDraft('news-taken-away', rowsOf(asText))
/** This is more than ever wait at the desk of a store that accepts none of its orders. */
const MOST_KEPT = 1000

/** The ids of the news that the user has removed with "×" on this device. */
function useTakenAway() {
  const [ids, setIds] = useState(() => takenAway().read() ?? [])
  useEffect(() => takenAway().follow(setIds), [])
  const takeAway = (more: string[]) => {
    const next = [...more, ...ids].slice(0, MOST_KEPT)
    takenAway().write(next)
    setIds(next)
  }
  return [ids, takeAway] as const
}

/** The trip or order that a message is about, as screens name it. */
const matterOf = ({ metadata }: InboxMessage) =>
  metadata?.request_id ?? `${metadata?.store_slug}/${metadata?.invoice_number}`

const timeOf = ({ at }: News) => Date.parse(at ?? '') || 0
const newestFirst = (one: News, other: News) => timeOf(other) - timeOf(one)

/**
 * Shows the newest urgent news above the navigation: from the inbox, or from the chat of a ride.
 */
export function NewsLine({
  messages,
  onOpenInbox,
}: {
  messages: InboxMessage[]
  /** Gets the id of the message to begin at, if any. */
  onOpenInbox: (sought?: string) => void
}) {
  const now = useNow(30_000)
  const inbox = useInboxChanges()
  const [gone, takeAway] = useTakenAway()
  const onScreen = useMattersOnScreen()
  // No screen says that a driver is at the door.
  const isOnScreen = (one: InboxMessage) => !isCall(one) && onScreen.includes(matterOf(one))
  const current = messages.filter((one) => saidUntil(one) > now)
  const urgent = current.filter((one) => !gone.includes(one.id) && !isOnScreen(one))
  const seen = current.filter(isOnScreen)
  const markSeen = useEffectEvent(() => seen.forEach(inbox.markSeen))
  const seenIds = seen.map(({ id }) => id).join()
  useEffect(() => onceShown(() => markSeen()), [seenIds])

  const look = (message: InboxMessage) => {
    const path = pathOf(message)
    // A user who stays, to finish a match or a form, still sees the news.
    if (path && !goTo(path)) return
    // Marked before the inbox opens, because that reads the list again.
    inbox.markSeen(message)
    if (!path) onOpenInbox(message.id)
  }
  const asNews = (message: InboxMessage): News => ({
    id: message.id,
    text: message.title,
    at: message.created_at,
    isCall: isCall(message),
    onShow: () => look(message),
  })
  const others = useSaidNews().filter(({ id }) => !gone.includes(id))
  const news = [...urgent.map(asNews), ...others].toSorted(newestFirst)
  const newest = news[0]
  const further = urgent.filter(({ id }) => id !== newest?.id).length

  const line = useRef<HTMLElement>(null)
  const call = news.find((one) => one.isCall)
  const callFromBehind = useEffectEvent(() => {
    if (call && !isInSight(line.current)) toast(call.text, { id: call.id, duration: 10_000 })
  })
  useEffect(() => callFromBehind(), [call?.id])

  return (
    newest && (
      <Docked at="above">
        <section
          ref={line}
          aria-label="Noticia"
          className="flex items-center rounded-full border border-accent/50 bg-raised text-note"
        >
          <button
            type="button"
            className="flex min-h-11 min-w-0 flex-1 items-center gap-1.5 rounded-full py-1 pl-4 text-left font-semibold"
            onClick={newest.onShow}
          >
            <span className="line-clamp-2 wrap-anywhere">{newest.text}</span>
            <ChevronRight aria-hidden className="size-4 shrink-0" />
          </button>
          {further > 0 && (
            <button
              type="button"
              className="min-h-11 shrink-0 px-2 text-soft"
              onClick={() => onOpenInbox()}
            >
              y {further} más
            </button>
          )}
          <IconButton
            label="Quitar aviso"
            icon={<X />}
            onClick={() => takeAway([newest, ...urgent].map(({ id }) => id))}
          />
        </section>
      </Docked>
    )
  )
}

/** Whether the element is in sight, and not below a dialog or a full-screen game. */
function isInSight(element: HTMLElement | null): boolean {
  const { x = 0, y = 0, width = 0, height = 0 } = element?.getBoundingClientRect() ?? {}
  const shown = document.elementFromPoint(x + width / 2, y + height / 2)
  return element?.contains(shown) ?? false
}
