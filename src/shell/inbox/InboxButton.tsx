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

/** By then the screen has what it needs itself, and the line is free. */
const PRELOAD_AFTER_MS = 4000

/** Opens the inbox, and says what can't wait. `disablePrefetch`: it first loads once the page is connected. */
export function InboxButton({ disablePrefetch = false }: { disablePrefetch?: boolean }) {
  const { user } = useAuth()
  const inbox = useInbox()
  const newest = useInboxNews(inbox, disablePrefetch)
  const { data: messages = [] } = inbox.read
  const said = useSaidNews()
  // Few people are waited for: the code comes with the first news.
  const hasNews = said.length > 0 || messages.some(saidUntil)
  const [isOpen, setIsOpen] = useState(false)
  /** The id of the message that its reader comes for, or of their visit; none after a press of the bell. */
  const [sought, setSought] = useState('')
  const { search, key: visit } = useLocation()
  const [hasClaimed, setHasClaimed] = useState(false)
  if (!hasClaimed && mayBeOpen(GIFT_CLAIM)) setHasClaimed(true)

  const open = (message = '') => {
    setIsOpen(true)
    setSought(message)
    void inbox.load()
  }
  // Who presses a notification has read that there is a message, and not which.
  const openFromAddress = useEffectEvent(() => {
    if (search.includes('open=messages')) open(visit)
  })
  // oxlint-disable-next-line react/set-state-in-effect -- the address is outside React's state
  useEffect(() => openFromAddress(), [visit])

  // Who has unread messages will want to see them, and shouldn't wait for the dialog's code then.
  useTimeout(inbox.unread > 0 ? PRELOAD_AFTER_MS : null, () => {
    // Whoever plays needs the line for that.
    if (!document.querySelector('[data-night]')) InboxDialog.preload()
  })

  return (
    <>
      {/* A message that comes is said: the count alone is silent. */}
      <p role="status" aria-live="polite" className="sr-only">
        {/* By its id: a customer's second question has the title of the first one. */}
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
