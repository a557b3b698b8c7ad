/*
 * Picks the chat for the active tab and, for rides and stores, puts a selector above it when there
 * is more than one to choose from. It holds no choice itself: the chosen ride, store and side come
 * in as props, and a selection goes back up through the callbacks. Room and ride lines are also
 * handed in from above, so they outlast a change of tab, while the bot and public chats load their
 * own when they mount.
 */
import { formatDateTime } from '@/core/format'
import { useAuth } from '@/core/session/session'
import { nameAmong } from '@/store/people/staffMemberships'
import { endLabel } from '@/transport/locations'
import type { TransportRequest } from '@/transport/records'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { PageSpinner } from '@/ui/Spinner'
import { StoreChatTab } from '../conversations/StoreChatTab'
import type { useChatStore } from '../conversations/useChatStore'
import type { SocketLines } from '../messages/useSocketLines'
import type { Side } from '../unread/unread'
import { BotChatTab } from './BotChatTab'
import { RoomChatTab, TransportChatTab } from './groupChats'
import { AnonymousChatTab, GlobalChatTab } from './publicChats'
import type { RideChats } from './useRideChats'
import type { ChatRoom, ChatTab } from './whichChat'

interface ChatContentProps {
  tab: ChatTab
  /**
   * When null, the room tab falls through to the global chat.
   */
  room: ChatRoom | null
  roomChat: SocketLines
  rideChats: RideChats
  /** The ride whose chat is shown. */
  ride: TransportRequest | null
  onRideChosen: (id: string) => void
  store: ReturnType<typeof useChatStore>
  /** Whether the user is choosing among the stores that they work for. */
  isChoosingStore: boolean
  /**
   * Gets the store's slug, from the selector as well as from the buttons of the choosing screen.
   */
  onStoreChosen: (slug: string) => void
  storeSide: Side
  onStoreSide: (side: Side) => void
}

/** The chat of the active tab. */
export function ChatContent({
  tab,
  room,
  roomChat,
  rideChats,
  ride,
  onRideChosen,
  ...stores
}: ChatContentProps) {
  if (tab === 'anonymous') return <AnonymousChatTab />
  if (tab === 'bot') return <BotChatTab />
  // The key remounts the chat when the code changes, so nothing typed or held for room 115204
  // carries over into room 482913.
  if (tab === 'room' && room) return <RoomChatTab key={room.roomCode} {...room} chat={roomChat} />
  if (tab === 'transport') {
    // The ride can still be missing while this tab is active, and the spinner covers that time.
    return ride ? <RideTab {...{ rideChats, ride, onRideChosen }} /> : <PageSpinner />
  }
  if (tab === 'store') return <StoreTab {...stores} />
  return <GlobalChatTab />
}

/** A name that tells a ride's chat from the others: its time, its passenger and its destination. */
function talkName(ride: TransportRequest, userId: string | undefined): string {
  // This is false for the user's own ride, and `filter(Boolean)` then drops it. For a passenger
  // Eva going to "Centro" the driver reads "Eva → Centro", while Eva reads just "Centro".
  const passenger =
    ride.requester_user_id !== userId && (ride.requester_display_name || ride.requester_username)
  const way = [passenger, endLabel(ride, 'to', userId) || 'Destino'].filter(Boolean).join(' → ')
  // A scheduled ride gets its time in front, which tells apart two rides to the same place.
  return ride.scheduled_at ? `${formatDateTime(ride.scheduled_at)} · ${way}` : way
}

/**
 * `StoreTab` leaves out these keys to get its own props, so a key added here also disappears from
 * there.
 */
type RideTabProps = Pick<ChatContentProps, 'rideChats' | 'onRideChosen'> & {
  ride: TransportRequest
}

/**
 * A ride's chat, with a choice between several: a driver can have more than one passenger, and
 * a passenger a ride for later.
 */
function RideTab({ rideChats, ride, onRideChosen }: RideTabProps) {
  const { user } = useAuth()
  // `rides` can include ended ones that are still needed, while `ongoing` can't. `hasEnded`
  // compares by object identity, so `ride` must be the very object from these lists: a copy with
  // the same id would count as ended and close the field.
  const { rides, ongoing } = rideChats
  return (
    <>
      {rides.length > 1 && (
        <SelectField
          label="Viaje"
          isLabelHidden
          className="px-4 pt-3"
          value={ride.id}
          onChange={onRideChosen}
          options={rides.map((one) => ({
            value: one.id,
            label: `${talkName(one, user?.id)}${rideChats.hasNews(one) ? ' (mensajes nuevos)' : ''}`,
          }))}
        />
      )}
      <TransportChatTab
        key={ride.id}
        request={ride}
        hasEnded={!ongoing.includes(ride)}
        chat={rideChats.chatOf(ride.id)}
        onSent={() => rideChats.noteWriting(ride.id)}
      />
    </>
  )
}

function StoreTab({
  store: { memberships, chosen = '', slug },
  isChoosingStore,
  onStoreChosen,
  storeSide,
  onStoreSide,
}: Omit<ChatContentProps, 'tab' | 'room' | 'roomChat' | keyof RideTabProps>) {
  // With a single membership neither the selector nor the choosing screen appears, even if
  // `isChoosingStore` is true, and `slug` alone decides what is shown.
  const hasChoice = memberships.length > 1
  // The slug stands in when `nameAmong` gives no name, so no option is left without a label.
  const options = memberships.map((store) => ({
    value: store.store_slug,
    label: nameAmong(memberships, store) || store.store_slug,
  }))
  // A `chosen` slug that is not among the memberships becomes '', which brings up the placeholder.
  // The selector's handler ignores that empty value, so going back to the placeholder never
  // reports a store.
  return (
    <>
      {hasChoice && (
        <SelectField
          label="Tienda"
          isLabelHidden
          className="px-4 pt-3"
          placeholder="Selecciona una tienda"
          value={options.some(({ value }) => value === chosen) ? chosen : ''}
          onChange={(value) => value && onStoreChosen(value)}
          options={options}
        />
      )}
      {hasChoice && isChoosingStore ? (
        <div className="grid gap-3 overflow-y-auto p-4">
          <header>
            <h2 className="text-section">Selecciona una tienda</h2>
            <p className="text-soft">Elige la tienda para abrir el chat.</p>
          </header>
          {options.map(({ value, label }) => (
            <Button key={value} look="quiet" onClick={() => onStoreChosen(value)}>
              {label}
            </Button>
          ))}
        </div>
      ) : (
        slug && <StoreChatTab storeSlug={slug} side={storeSide} onSide={onStoreSide} />
      )}
    </>
  )
}
