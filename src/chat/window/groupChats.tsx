/*
 * Sets up `SocketChat` for the two chats between people who share something, a game room or a
 * ride. Both get their lines from above and add only their titles, their error events and the
 * address that goes with a line. The address names the room or the ride, which also keeps their
 * drafts and unsent lines apart.
 */
import { SupportLink } from '@/core/links/SupportLink'
import { showFailure } from '@/core/net/failures'
import { useSocketEvent } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { endLabel } from '@/transport/locations'
import type { TransportRequest } from '@/transport/records'
import { EmptyState } from '@/ui/EmptyState'
import type { SocketLines } from '../messages/useSocketLines'
import { SocketChat } from './SocketChat'
import type { ChatRoom } from './whichChat'

/**
 * Needs an entry for each `roomType` of `ChatRoom`, because the subtitle looks its name up here.
 */
const GAMES = { tictactoe: 'TicTacToe', bingo: 'Bingo' }

/** The chat of the players in one game room. `UnifiedChat` keeps the user in it, and holds its lines. */
export function RoomChatTab({ roomType, roomCode, chat }: ChatRoom & { chat: SocketLines }) {
  const { user } = useAuth()
  useSocketEvent('room:error', (failure) => showFailure(failure, 'Error en el chat de sala'))
  return (
    <SocketChat
      title="🎮 Chat de Sala"
      subtitle={`${GAMES[roomType]} #${roomCode}`}
      empty={
        <EmptyState title="No hay mensajes aún">Chatea con los jugadores de esta sala</EmptyState>
      }
      placeholder="Mensaje en sala..."
      chat={chat}
      canWrite={user !== null}
      family="room"
      address={{ roomType, roomCode, userId: user?.id }}
    />
  )
}

/** The chat of a passenger and their driver. `UnifiedChat` keeps the user in it. */
export function TransportChatTab({
  request,
  hasEnded,
  chat,
  onSent,
}: {
  request: TransportRequest
  /**
   * Closes the field but leaves the lines readable, and shows a notice with a link to support.
   */
  hasEnded: boolean
  chat: SocketLines
  onSent: () => void
}) {
  // An id such as "a1b2c3d4" is shown as #a1b2c3. An empty one shows dashes and blocks writing,
  // since a line could not be addressed.
  const { id: requestId } = request
  const { user } = useAuth()
  useSocketEvent('transport:error', (failure: { message?: string } | null) => {
    // A failure without a message is dropped silently, unlike in the room chat, where any
    // `room:error` is shown.
    if (failure?.message) showFailure(failure, 'Error en el chat')
  })
  // The labels depend on who is looking, so passenger and driver may read different ones for the
  // same ride.
  const origin = endLabel(request, 'from', user?.id) || 'Origen'
  const destination = endLabel(request, 'to', user?.id) || 'Destino'
  // The status element is there from the start and only its content changes, because screen
  // readers announce text that is added to an existing live region.
  return (
    <SocketChat
      title="🚗 Chat Transporte"
      subtitle={`#${(requestId || '------').slice(0, 6)} · ${origin} → ${destination}`}
      empty={
        <EmptyState title="No hay mensajes aún">
          Usa este chat para coordinar el servicio
        </EmptyState>
      }
      placeholder="Mensaje de transporte..."
      chat={chat}
      canWrite={user !== null && Boolean(requestId) && !hasEnded}
      family="transport"
      address={{ requestId }}
      onSent={onSent}
    >
      <div role="status" className="text-center text-note text-soft empty:contents">
        {hasEnded && (
          <>
            Este viaje terminó. Lo que escribas aquí ya no llega. <SupportLink />
          </>
        )}
      </div>
    </SocketChat>
  )
}
