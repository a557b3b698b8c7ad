/*
 * Shows one Caída room, found by the code in the address. A single hook supplies the room read,
 * the live game state and the play action, and RoomGate hands the room on to the layout. The
 * room's status then chooses what appears: a waiting overlay on the table, the turn line with the
 * player's own hand, or a message centred over the finished table. The header and the table cards
 * are drawn in every status.
 */
import './caida/caida.css'
import { useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { hasId } from '@/core/wire'
import { GameRoom } from '@/games/rooms/GameRoom'
import { RoomGate } from '@/games/rooms/RoomGate'
import { UnderThumb } from '@/games/rooms/UnderThumb'
import { cx } from '@/ui/cx'
import { Hand } from './caida/Hand'
import { RoomHeader, TurnLine } from './caida/RoomHeader'
import { CardDrawings } from './caida/SpanishCard'
import { TableCards } from './caida/TableCards'
import { useCaidaGame } from './caida/useCaidaGame'
import { WaitingOverlay } from './caida/WaitingOverlay'

export function CaidaRoomPage() {
  const { code = '' } = useParams()
  // The code is the key, so moving from one room to another mounts a fresh Room. Without it React
  // would reuse the component, and what its hooks hold from the first room would carry over to the
  // second.
  return <Room key={code} code={code} />
}

function Room({ code }: { code: string }) {
  // The read answers for the room and state for the cards, and state can still be absent while the
  // room is drawn: the table and the hand then fall back to empty lists. Null entries in the
  // player's hand are dropped before display. A stake counts as in play while the status is
  // 'playing', the bet is above 0 and userId is among player_ids, so a free game or an onlooker
  // gives false.
  const { read, userId, state, isMyTurn, message, sentCard, play } = useCaidaGame(code)
  return (
    <RoomGate read={read} lobbyPath={paths.caida}>
      {(room) => (
        <GameRoom
          light="#4a2a14"
          hasStakeInPlay={
            room.status === 'playing' && room.bet_amount > 0 && hasId(room.player_ids, userId)
          }
          className="max-w-5xl"
        >
          <CardDrawings />
          <div
            className={cx(
              'caida-table relative -mx-3 flex grow flex-col gap-2 p-2.5 md:mx-0 md:p-5',
              'sideways:grid sideways:grid-cols-[1fr_auto] sideways:grid-rows-[auto_1fr] sideways:gap-x-4 sideways:py-1',
            )}
          >
            <RoomHeader {...{ room, state }} />
            {/* During a game the message covers the room's name, not the cards: the next player
                needs them. */}
            <div
              role="status"
              className={cx(
                'pointer-events-none absolute inset-x-1 z-1 grid',
                room.status === 'finished' ? 'inset-y-0 content-center' : 'top-1 md:top-3',
              )}
            >
              {message && (
                <p className="grid min-h-13 animate-appear place-items-center rounded-card bg-veil px-3 py-1 text-center text-section leading-tight text-balance text-coin md:justify-self-center md:px-6 md:text-title">
                  {message}
                </p>
              )}
            </div>
            <div className="relative min-h-20 grow sideways:col-start-1">
              <TableCards cards={state?.table_cards ?? []} />
              {room.status === 'waiting' && <WaitingOverlay {...{ room, userId }} />}
            </div>
            {room.status === 'playing' && (
              <UnderThumb className="caida-hand">
                <TurnLine {...{ room, state, isMyTurn }} />
                <Hand
                  cards={state?.hands?.[userId]?.filter((card) => card !== null) ?? []}
                  {...{ isMyTurn, sentCard }}
                  onPlay={play}
                />
              </UnderThumb>
            )}
          </div>
        </GameRoom>
      )}
    </RoomGate>
  )
}
