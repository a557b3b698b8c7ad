import { MessageCircle, X } from 'lucide-react'
import { Suspense, useEffect, useEffectEvent, useState } from 'react'
import { useLocation, useNavigate } from 'react-router'
import { like } from '@/core/kept'
import { paths, storeSection } from '@/core/links/paths'
import { useSocketRoom } from '@/core/net/socket'
import { lazyPart } from '@/core/screens/lazyPart'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { useAuth } from '@/core/session/session'
import { timedDraft } from '@/core/session/timedDraft'
import type { TransportRequest } from '@/transport/records'
import { Boundary, Broken } from '@/ui/Boundary'
import { cx } from '@/ui/cx'
import { InDockCorner } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { CornerWindow, useCornerWindow } from '@/ui/overlays/CornerWindow'
import { PageSpinner } from '@/ui/Spinner'
import { type LeftStore, useChatStore } from './conversations/useChatStore'
import { useSocketLines } from './messages/useSocketLines'
import { noteAnnounced, type Side, useUnread } from './unread/unread'
import { UnreadDot } from './unread/UnreadDot'
import { type RideChats, useRideChats } from './window/useRideChats'
import { type ChatTab, isUnderWay, rideToTalkIn, roomOf } from './window/whichChat'

const RideNews = lazyPart(() => import('./window/RideNews').then((m) => m.RideNews))
const ChatContent = lazyPart(() => import('./window/ChatContent').then((m) => m.ChatContent))

const TABS: { tab: ChatTab; sign: string; label: string }[] = [
  { tab: 'global', sign: '🌍', label: 'Chat Global' },
  { tab: 'anonymous', sign: '👤', label: 'Chat Anónimo' },
  { tab: 'bot', sign: '🤖', label: 'Chat con Bexo (IA)' },
  { tab: 'store', sign: '🏬', label: 'Chat con la tienda' },
  { tab: 'room', sign: '🎮', label: 'Chat de Sala' },
  { tab: 'transport', sign: '🚗', label: 'Chat de Transporte' },
]

/** What is announced for each side of a store's conversation. Lines of a ride are shown by `RideNews`. */
const CALLS: Record<Side, string> = {
  customer: 'Una tienda te respondió en el chat',
  staff: 'Un cliente escribió a la tienda en el chat',
}

const AN_HOUR = 3_600_000
/**
 * The chat that was open, for after a reload: a phone drops the page behind a map or a bank's
 * application, and without this the user goes on writing in the public chat.
 */
const leftChat = () =>
  timedDraft(
    'chat',
    like<{ tab: ChatTab; rideId?: string; storeSide: Side } & LeftStore>({
      tab: 'global',
      storeSide: 'customer',
    }),
    AN_HOUR,
    'session',
  )

/** The round chat button of every screen, and the chats that it opens. */
export function UnifiedChat({
  rides: listed,
  wantedRideId,
  onWanted,
}: {
  rides: TransportRequest[] | undefined
  /** The ride whose chat another screen asks for. */
  wantedRideId: string | undefined
  onWanted: (rideId: string | undefined) => void
}) {
  // Not memoised: it seldom renders, and the memoised code adds a kB to every first visit.
  'use no memo'
  const { pathname, search, key: visit } = useLocation()
  const { user } = useAuth()
  const room = roomOf(pathname)
  const [left] = useState(() => leftChat().read())
  const shownSlug = storeSection(pathname)?.slug
  const store = useChatStore(user?.id, shownSlug, left)

  const corner = useCornerWindow()
  const { isOpen } = corner
  const [tab, setTab] = useState(left?.tab ?? 'global')
  const [wasRoomShown, setWasRoomShown] = useState(false)
  const [chosenRideId, chooseRide] = useState(left?.rideId)
  /** Which conversations a store's staff see: their own with the store, or those of its customers. */
  const [storeSide, setStoreSide] = useState(left?.storeSide ?? 'customer')
  useKeepOnLeaving(() => {
    const storeSlug = tab === 'store' ? store.slug : undefined
    leftChat().write({ tab, rideId: chosenRideId, storeSlug, shownSlug, storeSide })
  })
  const rideChats = useRideChats(
    listed ?? [],
    isOpen && tab === 'transport'
      ? { rideId: chosenRideId, isInSight: corner.isInSight }
      : undefined,
  )
  const { rides } = rideChats
  const ride = rides.find(({ id }) => id === chosenRideId) ?? rides[0] ?? null
  const [isChoosingStore, setIsChoosingStore] = useState(false)
  const calls = useUnread().filter(({ wasAnnounced }) => !wasAnnounced)
  // A store's answer to the user comes before the questions of the user's customers.
  const call = calls.find(({ side }) => side === 'customer') ?? calls[0]

  const missing: Partial<Record<ChatTab, boolean>> = {
    store: !store.slug && !call?.storeSlug,
    room: !room,
    transport: !ride,
  }
  // After a reload the ride's tab stays until the rides are known.
  if (missing[tab] && (tab !== 'transport' || listed || !user)) setTab('global')
  // The ride that was open may have ended. Then the next one is chosen, so that its lines count as read.
  if (isOpen && tab === 'transport' && ride && ride.id !== chosenRideId) chooseRide(ride.id)
  // A game's chat comes first, once for each time that the chat is opened.
  if (isOpen && room && !wasRoomShown) {
    setWasRoomShown(true)
    setTab('room')
  }

  // The user stays in the room's chat while the room's screen is open, even if the chat is closed.
  useSocketRoom(
    room && ['room:join_chat', room],
    room && ['room:leave_chat', room],
    'answered-on-join',
  )
  const roomChat = useSocketLines('room', JSON.stringify(room))
  const rideCall = rides.find(rideChats.hasNews)

  /** Shows the chat of the store that has written, or the usual one. */
  const showStore = () => {
    if (call) {
      setStoreSide(call.side)
      setIsChoosingStore(false)
    }
    setTab('store')
    store.answer(call?.storeSlug)
    noteAnnounced(call?.storeSlug ?? store.usualSlug)
  }
  const chooseStore = (slug: string | undefined) => {
    store.choose(slug)
    noteAnnounced(slug)
    setIsChoosingStore(false)
  }
  /** Shows the chat of the ride with news, or the one that was open last. */
  const showRide = (wanted = rideCall ?? rideToTalkIn(rides, chosenRideId)) => {
    if (wanted) chooseRide(wanted.id)
    setTab('transport')
  }
  const openOnRide = (wanted: TransportRequest) => {
    corner.openOverAll()
    setWasRoomShown(true)
    showRide(wanted)
  }
  /** For staff who come from the message about a customer's question. */
  const openOnCustomers = () => {
    corner.openOverAll()
    setWasRoomShown(true)
    setStoreSide('staff')
    setTab('store')
    chooseStore(store.slug)
  }
  const wanted = rides.find(({ id }) => id === wantedRideId)
  /** Goes on with the last conversation, unless somebody else has written. */
  const open = () => {
    corner.open()
    // The other person of a ride is waiting right now, so this comes before games and stores.
    const isForRide =
      Boolean(rideCall) || (!call && (tab === 'transport' || isUnderWay(rideChats.ongoing)))
    setWasRoomShown(isForRide)
    if (isForRide) return showRide()
    if (!room && (call || (store.usualSlug && tab !== 'store'))) showStore()
  }
  const isForUser = rideCall !== undefined || call?.side === 'customer'
  const mark = isForUser ? 'bg-coin' : call && 'bg-bad'
  const news: Partial<Record<ChatTab, boolean>> = {
    store: call !== undefined,
    transport: rideCall !== undefined,
  }

  return (
    <>
      <InDockCorner>
        {mark && (
          <span
            className={cx(
              'absolute -inset-1 animate-[pulse_1.3s_ease-in-out_infinite] rounded-full',
              mark,
            )}
          />
        )}
        <p role="status" aria-live="polite" className="sr-only">
          {call && !isOpen && CALLS[call.side]}
        </p>
        <IconButton
          isMain
          label="Chat"
          aria-label={mark ? 'Chat (mensajes nuevos)' : 'Chat'}
          aria-expanded={isOpen}
          icon={<MessageCircle />}
          className="size-12"
          // Loaded at the focus, so that typing can begin as soon as a key has opened the chat.
          onFocus={ChatContent.preload}
          onClick={() => (isOpen ? corner.close() : open())}
        />
      </InDockCorner>
      <RideTalks chats={rideChats} onShow={openOnRide} />
      {wanted && (
        <Wanted
          onMount={() => {
            openOnRide(wanted)
            onWanted(undefined)
          }}
        />
      )}
      {new URLSearchParams(search).get('open') === 'chat' && (
        <Wanted key={visit} onMount={openOnCustomers} />
      )}
      <CornerWindow of={corner} label="Chat">
        <nav aria-label="Chats" className="flex items-center gap-1 border-b border-line p-2">
          {TABS.filter((one) => !missing[one.tab]).map(({ tab: name, sign, label }) => (
            <IconButton
              key={name}
              isPlain
              label={label}
              icon={
                <>
                  {sign}
                  {news[name] && <UnreadDot className="absolute top-1.5 right-1.5" />}
                </>
              }
              aria-pressed={name === tab}
              className="text-[1.25rem]"
              onClick={() => {
                if (name === 'transport') return showRide()
                if (name !== 'store') return setTab(name)
                setIsChoosingStore(true)
                showStore()
              }}
            />
          ))}
          <IconButton
            isPlain
            label="Cerrar"
            icon={<X />}
            className="ml-auto"
            onClick={corner.close}
          />
        </nav>
        <Boundary resetKey={tab} fallback={() => <Broken />}>
          <Suspense fallback={<PageSpinner />}>
            <ChatContent
              key={user?.id}
              {...{
                tab,
                room,
                roomChat,
                ride,
                rideChats,
                store,
                isChoosingStore,
                storeSide,
              }}
              onStoreSide={setStoreSide}
              onRideChosen={chooseRide}
              onStoreChosen={chooseStore}
            />
          </Suspense>
        </Boundary>
      </CornerWindow>
    </>
  )
}

/** Opens a chat that another screen has asked for, maybe before this code had loaded. */
function Wanted({ onMount }: { onMount: () => void }) {
  const answer = useEffectEvent(onMount)
  useEffect(() => answer(), [])
  return null
}

/** Keeps the user in the chats of their rides, and shows new lines while those are closed. */
const RideTalks = ({
  chats,
  onShow,
}: {
  chats: RideChats
  onShow: (ride: TransportRequest) => void
}) => (
  <>
    {chats.joined.map(({ id }) => (
      <InRideChat key={id} requestId={id} />
    ))}
    <Suspense>
      {chats.rides.map(
        (ride) =>
          ride.id !== chats.shownId && (
            <RideNews key={ride.id} {...{ ride, chats }} onShow={() => onShow(ride)} />
          ),
      )}
    </Suspense>
  </>
)

/** For screens without a chat, such as a till: a driver may be at the door, and ask which one it is. */
export function RideListener({
  rides,
  onWanted,
}: {
  rides: TransportRequest[]
  onWanted: (rideId: string) => void
}) {
  const navigate = useNavigate()
  const chats = useRideChats(rides)
  const answer = ({ id }: TransportRequest) => {
    void navigate(paths.transport)
    // The user may have refused to leave, as in the middle of a battle.
    if (window.location.pathname === paths.transport) onWanted(id)
  }
  return <RideTalks chats={chats} onShow={answer} />
}

/** Keeps the user in a ride's chat. */
function InRideChat({ requestId }: { requestId: string }) {
  useSocketRoom(
    ['transport:join_chat', { requestId }],
    ['transport:leave_chat', { requestId }],
    'answered-on-join',
  )
  return null
}
