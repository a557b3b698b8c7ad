// oxlint-disable-next-line no-restricted-imports -- the chat's window is not a control of ui yet
import { Dialog } from '@base-ui/react/dialog'
import { useMediaQuery } from '@/ui/useMediaQuery'
import { MessageCircle, X } from 'lucide-react'
import { Suspense, useState } from 'react'
import { useLocation } from 'react-router'
import { lazyPart } from '@/core/lazyPart'
import { storeSection } from '@/core/paths'
import { useAuth } from '@/core/session'
import { useSocketRoom } from '@/core/socket'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { PageSpinner } from '@/ui/Spinner'
import { type ChatTab, hasRideChat, roomOf } from './window/places'
import { useChatStore } from './conversations/useChatStore'
import type { TransportRequest } from '@/shell/records'

const ChatContent = lazyPart(() => import('./window/ChatContent').then((m) => m.ChatContent))

const TABS: { tab: ChatTab; sign: string; label: string }[] = [
  { tab: 'global', sign: '🌍', label: 'Chat Global' },
  { tab: 'anonymous', sign: '👤', label: 'Chat Anónimo' },
  { tab: 'bot', sign: '🤖', label: 'Chat con Bexo (IA)' },
  { tab: 'store', sign: '🏬', label: 'Chat con la tienda' },
  { tab: 'room', sign: '🎮', label: 'Chat de Sala' },
  { tab: 'transport', sign: '🚗', label: 'Chat de Transporte' },
]

const NO_MARKS = { customer: false, staff: false }

/** The round chat button of every screen, and the chats that it opens. */
export function UnifiedChat({
  activeTransportRequest,
}: {
  activeTransportRequest: TransportRequest | null
}) {
  const { pathname } = useLocation()
  const { user } = useAuth()
  const isPhone = useMediaQuery('(width < 48rem)', { noSsr: true })
  const room = roomOf(pathname)
  const ride = hasRideChat(activeTransportRequest) ? activeTransportRequest : null
  const store = useChatStore(user?.id, storeSection(pathname)?.slug)

  const [isOpen, setIsOpen] = useState(false)
  const [tab, setTab] = useState<ChatTab>('global')
  const [wasRoomShown, setWasRoomShown] = useState(false)
  const [isChoosingStore, setIsChoosingStore] = useState(false)
  /** Who has written since the store's chat was last opened. */
  const [marks, setMarks] = useState(NO_MARKS)

  const missing: Partial<Record<ChatTab, boolean>> = {
    store: !store.slug,
    room: !room,
    transport: !ride,
  }
  if (missing[tab]) setTab('global')
  // A game's chat comes first, once for each time that the chat is opened.
  if (isOpen && room && !wasRoomShown) {
    setWasRoomShown(true)
    setTab('room')
  }

  // The user is in the room's chat as long as its screen is open, read or not.
  useSocketRoom(
    room && ['room:join_chat', room],
    room && ['room:leave_chat', room],
    'answered-on-join',
  )

  const show = (next: ChatTab) => {
    setTab(next)
    if (next === 'store') setMarks(NO_MARKS)
  }
  const open = () => {
    setIsOpen(true)
    setWasRoomShown(false)
    if (!room && store.slug) show('store')
  }
  const mark = marks.customer ? 'bg-coin' : marks.staff ? 'bg-bad' : null

  return (
    <>
      <div className="fixed right-4 bottom-[calc(var(--bar-bottom)+1rem)] z-20 print:hidden">
        {mark && (
          <span
            className={cx(
              'absolute -inset-1.5 animate-[pulse_1.3s_ease-in-out_infinite] rounded-full',
              mark,
            )}
          />
        )}
        <IconButton
          isMain
          label="Chat"
          aria-label={mark ? 'Chat (mensajes nuevos)' : 'Chat'}
          aria-expanded={isOpen}
          icon={<MessageCircle />}
          className="size-14 shadow-2xl"
          onClick={() => (isOpen ? setIsOpen(false) : open())}
        />
      </div>
      <Dialog.Root
        open={isOpen}
        onOpenChange={setIsOpen}
        // On a phone the chat covers the page; on a desktop both are used side by side.
        modal={isPhone}
        disablePointerDismissal
      >
        <Dialog.Portal>
          <Dialog.Popup
            aria-label="Chat"
            // A link leads to the page below, which the chat covers on a phone.
            onClick={({ target }) => {
              if (isPhone && (target as Element).closest('a')) setIsOpen(false)
            }}
            className={cx(
              'fixed inset-x-0 bottom-0 z-20 flex h-[calc(100dvh-0.5rem)] flex-col overflow-hidden rounded-t-[28px] border border-line bg-panel pb-[env(safe-area-inset-bottom)] shadow-2xl outline-none',
              'transition-[translate,opacity] duration-200 ease-out data-ending-style:translate-y-8 data-ending-style:opacity-0 data-starting-style:translate-y-8 data-starting-style:opacity-0',
              'md:right-4 md:bottom-[calc(var(--bar-bottom)+5.25rem)] md:left-auto md:h-[min(31.25rem,calc(100dvh-var(--bar-top)-var(--bar-bottom)-6rem))] md:w-100 md:rounded-[24px] print:hidden',
            )}
          >
            <nav aria-label="Chats" className="flex items-center gap-1 border-b border-line p-2">
              {TABS.filter((one) => !missing[one.tab]).map(({ tab: name, sign, label }) => (
                <IconButton
                  key={name}
                  isPlain
                  label={label}
                  icon={sign}
                  aria-pressed={name === tab}
                  className="text-[1.25rem]"
                  onClick={() => {
                    if (name === 'store') setIsChoosingStore(true)
                    show(name)
                  }}
                />
              ))}
              <IconButton
                isPlain
                label="Cerrar"
                icon={<X />}
                className="ml-auto"
                onClick={() => setIsOpen(false)}
              />
            </nav>
            <Suspense fallback={<PageSpinner />}>
              <ChatContent
                key={user?.id}
                {...{ tab, room, ride, store, isChoosingStore }}
                onStoreChosen={(slug) => {
                  store.choose(slug)
                  setIsChoosingStore(false)
                }}
                onNewCustomerMessage={() => setMarks((held) => ({ ...held, customer: true }))}
                onNewStaffMessage={() => setMarks((held) => ({ ...held, staff: true }))}
              />
            </Suspense>
          </Dialog.Popup>
        </Dialog.Portal>
      </Dialog.Root>
    </>
  )
}
