/*
 * Draws the top of a Caída room and the line about the current turn. Both take the turn from the
 * room, and the points and card counts from the shown state, which can be newer than the room
 * because updates reach it directly. The highlighted player is found with the helpers of
 * shownState, and both parts share the same two colour styles.
 */
import { ArrowLeft } from 'lucide-react'
import { Link } from 'react-router'
import { paths } from '@/core/links/paths'
import { sameId } from '@/core/wire'
import { formatStake } from '@/games/rooms/wager'
import { cx } from '@/ui/cx'
import { Told } from '@/ui/Told'
import type { CaidaRoom } from '../caidaRecords'
import { cardsLeft, type ShownState, turnIdOf, winnerIdOf } from './shownState'
import { CardBack } from './SpanishCard'

/**
 * The state is undefined until a read or an update has brought one, so both parts need a
 * substitute for each figure.
 */
interface Standing {
  room: CaidaRoom
  state: ShownState
}

/**
 * Marks the player whose turn it is, the winner, and the turn line of the user.
 */
const LIT = 'bg-coin text-veil shadow-[0_0_1rem] shadow-coin/50'
const UNLIT = 'bg-veil/45 text-white'

/**
 * The players' list comes from the room, so a player without an entry in the scores still appears,
 * with 0 points. Each entry is its own size container: under 7rem wide, the initials and the
 * points shrink so that four players fit side by side.
 */
export function RoomHeader({ room, state }: Standing) {
  // At most one of the two ids exists, as the first needs the status 'playing' and the second
  // 'finished'. In a waiting room neither does.
  const litId = turnIdOf(room) ?? winnerIdOf(room, state)
  return (
    <header className="grid gap-2 text-white">
      <div className="flex items-center gap-2">
        <Link
          to={paths.caida}
          aria-label="Volver al Lobby"
          className={cx('grid size-11 shrink-0 place-items-center rounded-full', UNLIT)}
        >
          <ArrowLeft className="size-5" />
        </Link>
        <div className="grow">
          <h1 className="text-section">Sala {room.code}</h1>
          <p className="text-note">Estado: {room.status}</p>
        </div>
        <p className="text-right font-bold text-coin">
          Apuesta: {formatStake(room.bet_amount, room.mode)}
        </p>
      </div>
      <ul aria-label="Jugadores" className="grid auto-cols-[minmax(0,14rem)] grid-flow-col gap-1">
        {room.players?.map(({ id, username }) => (
          <li
            key={id}
            aria-current={sameId(id, litId)}
            className={cx(
              '@container rounded-full transition-colors duration-200',
              sameId(id, litId) ? LIT : UNLIT,
            )}
          >
            <div className="flex items-center gap-1 p-1 @min-[7rem]:gap-2">
              <span className="grid size-6 shrink-0 place-items-center rounded-full bg-veil text-[0.625rem] font-bold text-coin @min-[7rem]:size-9 @min-[7rem]:text-note">
                {username?.slice(0, 2).toUpperCase()}
              </span>
              <span className="grid">
                <span className="truncate text-note leading-tight">{username}</span>
                <b className="text-note leading-tight whitespace-nowrap @min-[7rem]:text-body">
                  {state?.scores?.[id] ?? 0} pts
                </b>
              </span>
            </div>
          </li>
        ))}
      </ul>
    </header>
  )
}

/**
 * Whether it is the user's turn is passed in, as nothing here knows who the user is.
 */
export function TurnLine({ room, state, isMyTurn }: Standing & { isMyTurn: boolean }) {
  // Outside a running game there is no turn id, and the name in the text below may then be empty.
  const player = room.players?.find(({ id }) => sameId(id, turnIdOf(room)))
  return (
    <div className="flex items-center gap-2 text-white sideways:col-start-2 sideways:row-start-1">
      <p
        role="status"
        className={cx(
          'truncate rounded-full px-4 py-1.5 font-bold',
          isMyTurn ? `caida-pulse ${LIT}` : UNLIT,
        )}
      >
        <Told>{isMyTurn ? '¡Tu Turno!' : `Turno de ${player?.username ?? ''}`}</Told>
      </p>
      <p className="ml-auto text-note font-semibold whitespace-nowrap">
        Cartas restantes: {state ? cardsLeft(state) : '--'}
      </p>
      <CardBack className="w-6 shrink-0" />
    </div>
  )
}
