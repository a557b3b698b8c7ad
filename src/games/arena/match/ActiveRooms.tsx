/*
 * Reads the rooms and shows each as one wide button, or a sentence when there are none. The state
 * of the query goes through `Loaded`, which also gets the text for a failure. A press hands the
 * room's code to the caller through `onJoin`. Joining itself is the caller's task, and its
 * progress comes back as `isJoining`.
 */
import { useQuery } from '@tanstack/react-query'
import { Bot, Users } from 'lucide-react'
import { stakeSign } from '@/games/rooms/wager'
import { Badge } from '@/ui/Badge'
import { buttonClass } from '@/ui/Button'
import { List } from '@/ui/lists/List'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { ListedArenaMatch } from '../matchRecords'
import { shownName } from './names'
import { arenaQueries } from './queries'

/** A room in the list. A press anywhere on it joins. */
function RoomRow({
  room,
  isJoining,
  onJoin,
}: {
  room: ListedArenaMatch
  /**
   * Shared by all rows: while one join runs, no other room can be pressed.
   */
  isJoining: boolean
  onJoin: () => void
}) {
  const { code, mode, bet_amount, human_count, max_players, map_name, host_username } = room
  // The whole row is the button, so "Unirse" is a span that only looks like one: HTML allows no
  // button inside a button.
  return (
    <li>
      <button
        type="button"
        disabled={isJoining}
        onClick={onJoin}
        className="flex min-h-16 w-full items-center gap-3 px-4 py-3 text-left transition-colors duration-150 hover:bg-raised"
      >
        <span className="grid min-w-0 grow gap-1">
          <span className="flex flex-wrap items-center gap-2 text-section">
            Sala {code}
            {mode !== 'free' && (
              <Badge tone="warning">
                {bet_amount} {mode} {stakeSign(mode)}
              </Badge>
            )}
          </span>
          <span className="flex flex-wrap gap-x-3 text-note text-soft *:flex *:items-center *:gap-1 [&_svg]:size-4">
            <span>
              <Users /> {human_count}/{max_players}
            </span>
            <span>{shownName(map_name)}</span>
            <span className="min-w-0 wrap-anywhere">Host: {host_username}</span>
            {room.fill_with_bots && (
              <span>
                <Bot /> Bots OK
              </span>
            )}
          </span>
        </span>
        <span className={buttonClass({ look: 'quiet', size: 'small' })}>Unirse</span>
      </button>
    </li>
  )
}

export function ActiveRooms({
  isJoining,
  onJoin,
}: {
  isJoining: boolean
  /**
   * Gets the room's code, not the `id` that serves as the row's key.
   */
  onJoin: (code: string) => void
}) {
  const rooms = useQuery(arenaQueries.rooms)
  return (
    <Loaded read={rooms} failure="No pudimos leer las salas">
      {(list) =>
        list.length === 0 ? (
          <NoRows>No hay salas activas. Crea una y convoca a tu escuadron.</NoRows>
        ) : (
          <List label="Salas Activas">
            {list.map((room) => (
              <RoomRow key={room.id} {...{ room, isJoining }} onJoin={() => onJoin(room.code)} />
            ))}
          </List>
        )
      }
    </Loaded>
  )
}
