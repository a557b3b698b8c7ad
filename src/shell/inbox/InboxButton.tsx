import { Bell } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation } from 'react-router'
import { Extra } from '@/core/screens/Extra'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useSaidNews } from '@/core/screens/news'
import { useAuth } from '@/core/session/session'
import { mayBeOpen } from '@/core/writes/mayBeOpen'
import { IconButton } from '@/ui/IconButton'
import { useTimeout } from '@/ui/useTimeout'
import { saidUntil } from './kinds'
import { GIFT_CLAIM } from './queries'
import { useInbox } from './useInbox'
import { useInboxNews } from './useInboxNews'

const InboxDialog = lazyPart(() => import('./InboxDialog').then((m) => m.InboxDialog))
const NewsLine = lazyPart(() => import('./NewsLine').then((m) => m.NewsLine))
const UnansweredGifts = lazyPart(() => import('./UnansweredGifts').then((m) => m.UnansweredGifts))

/** By then the screen has loaded what it needs itself. */
const PRELOAD_AFTER_MS = 4000

/**
 * Opens the inbox, and shows urgent news. With `disablePrefetch`, messages load once the page is
 * connected.
 */
export function InboxButton({ disablePrefetch = false }: { disablePrefetch?: boolean }) {
  const { user } = useAuth()
  const inbox = useInbox()
  const newest = useInboxNews(inbox, disablePrefetch)
  const { data: messages = [], dataUpdatedAt } = inbox.read
  const said = useSaidNews()
  // Few users have urgent news, so its code loads with the first.
  const hasNews = said.length > 0 || messages.some((one) => saidUntil(one) > dataUpdatedAt)
  const [isOpen, setIsOpen] = useState(false)
  /** The id of the message to begin at, or of the visit that opened the inbox; else empty. */
  const [sought, setSought] = useState('')
  const { search, key: visit } = useLocation()
  const [hasClaimed, setHasClaimed] = useState(false)
  if (!hasClaimed && mayBeOpen(GIFT_CLAIM)) setHasClaimed(true)

  const open = (message = '') => {
    setIsOpen(true)
    setSought(message)
    void inbox.load()
  }
  // A pressed notification says only that there is a message, and not which one.
  const openFromAddress = useEffectEvent(() => {
    if (search.includes('open=messages')) open(visit)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit])

  // A user with unread messages will probably open them: the dialog's code loads ahead.
  useTimeout(inbox.unread > 0 ? PRELOAD_AFTER_MS : null, () => {
    // A running game needs the connection for itself.
    if (!document.querySelector('[data-night]')) InboxDialog.preload()
  })

  return (
    <>
      {/* Screen readers say a new message: the count alone is silent. */}
      <p role="status" aria-live="polite" className="sr-only">
        {/* Keyed by id: a customer's second question has the same title as the first. */}
        {newest && <span key={newest.id}>{newest.title}</span>}
        {said.map(({ id, text }) => (
          <span key={id}>{text}</span>
        ))}
      </p>
      <IconButton
        label="Mensajes"
        icon={<Bell />}
        count={inbox.unread}
        data-tutorial-target="inbox-button"
        onClick={() => (isOpen ? setIsOpen(false) : open())}
      />
      <MountOnOpen isOpen={isOpen} onClose={() => setIsOpen(false)}>
        <InboxDialog {...{ isOpen, inbox, sought }} onClose={() => setIsOpen(false)} />
      </MountOnOpen>
      <Extra>
        {hasNews && <NewsLine key={user?.id} messages={messages} onOpenInbox={open} />}
        {hasClaimed && <UnansweredGifts />}
      </Extra>
    </>
  )
}
