/*
 * Shows tic-tac-toe rooms in three places: the viewer's own active room, the public rooms to join,
 * and the rooms listed for admins. Both lists use the same cards and the same names for a room's
 * state, but a press joins in one and opens the room in the other. Leaving and closing ask for
 * confirmation before they write. Joining and creating are left to the parent, which passes them
 * in as callbacks.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { CircleX } from 'lucide-react'
import { useState } from 'react'
import { Link, useNavigate } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { CurrencyChoice, RoomList } from '@/games/rooms/RoomList'
import { STAKE_CARD_PX, StakeRoomCard } from '@/games/rooms/StakeRoomCard'
import { type CurrencyFilter, stakeSign } from '@/games/rooms/wager'
import { Notice, type Tone } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { leavingQuestion, useCloseRoom, useLeaveRoom } from './entrances'
import { ticTacToeQueries } from './queries'
import type { RoomStatus, TicTacToeActiveRoom } from './records'

/**
 * Whatever is neither 'waiting' nor 'ready' reads "Jugando", so a status added later would fall
 * under that name as well.
 */
function stateOf(status: RoomStatus): [name: string, tone: Tone] {
  if (status === 'waiting') return ['Esperando', 'good']
  return status === 'ready' ? ['Listo', 'special'] : ['Jugando', 'accent']
}

export function ActiveRoomNotice({ room }: { room: TicTacToeActiveRoom }) {
  const { code, mode, bet_amount, status, opponent } = room
  // The hook is set up with its messages, and the room's code is given only when it runs, after
  // the player has confirmed.
  const leaving = useLeaveRoom({
    done: 'Has salido de la sala',
    failure: 'Error al salir de la sala',
  })
  // `window.confirm` halts the page until it's answered, and a refusal ends the expression before
  // `run`. The question is built from the room itself, so its wording can depend on the room.
  return (
    <Notice tone="special" title="¡Tienes una sala activa!">
      <p>
        Sala {code} • {stakeSign(mode)} {formatShortAmount(bet_amount)} • Estado:{' '}
        {stateOf(status)[0]}
      </p>
      {opponent && <p className="text-soft">vs {opponent}</p>}
      <div className="mt-3 flex flex-wrap gap-2">
        <Button
          look="danger"
          isBusy={leaving.isRunning}
          onClick={() =>
            window.confirm(leavingQuestion('¿Seguro que quieres salir de esta sala?', room)) &&
            void leaving.run(code)
          }
        >
          {leaving.isRunning ? 'Saliendo...' : 'Salir'}
        </Button>
        <Link to={paths.ticTacToeRoom(code)} className={buttonClass()}>
          Volver a la sala
        </Link>
      </div>
    </Notice>
  )
}

/**
 * Each card has its own button with its own write, so closing one room disables that button and
 * leaves those of the other rooms usable.
 */
function CloseButton({ code }: { code: string }) {
  const closing = useCloseRoom('Sala cerrada exitosamente')
  return (
    <IconButton
      label="Cerrar sala (Admin)"
      icon={<CircleX className="text-bad" />}
      isPlain
      disabled={closing.isRunning}
      onClick={() =>
        window.confirm(`¿Cerrar sala ${code}? Se reembolsará a los jugadores.`) &&
        void closing.run(code)
      }
    />
  )
}

export function PublicRooms({
  isStaff,
  isJoining,
  onJoin,
  onCreate,
}: {
  isStaff: boolean
  /**
   * Disables every card while a join is running, so a second tap can't start joining another room.
   */
  isJoining: boolean
  onJoin: (code: string) => void
  onCreate: () => void
}) {
  // The filter is part of what is asked for, not a sieve over rooms already read: each choice
  // builds its own query.
  const [filter, setFilter] = useState<CurrencyFilter>('all')
  // The rooms of the former filter stay in place until those of the new one arrive. Without this,
  // each change of currency would blank the list while it loads.
  const rooms = useQuery({
    ...ticTacToeQueries.publicRooms(filter),
    placeholderData: keepPreviousData,
  })
  // The cards know just two states: all but 'waiting' is shown as "Listo". Staff get a button in
  // the corner to close the room, next to the press that joins it.
  return (
    <section className="grid gap-3">
      <div className="md:max-w-sm">
        <CurrencyChoice value={filter} onChange={setFilter} />
      </div>
      <RoomList
        label="Salas públicas"
        read={rooms}
        cardPx={STAKE_CARD_PX}
        empty={
          <Card className="p-0">
            <EmptyState
              title="No hay salas disponibles"
              action={<Button onClick={onCreate}>Crear Primera Sala</Button>}
            />
          </Card>
        }
      >
        {(room) => (
          <StakeRoomCard
            room={room}
            state={stateOf(room.status === 'waiting' ? 'waiting' : 'ready')}
            detail="1/2 jugadores"
            disabled={isJoining}
            onPress={() => onJoin(room.code)}
            corner={isStaff && <CloseButton code={room.code} />}
          />
        )}
      </RoomList>
    </section>
  )
}

/**
 * A press goes to the room's page without joining it, so no card is disabled here. The state keeps
 * all three names, and the detail tells public rooms from private ones.
 */
export function AdminRooms() {
  const navigate = useNavigate()
  const rooms = useQuery(ticTacToeQueries.adminRooms)
  return (
    <Section title="Salas activas (admin/mavo)">
      <RoomList
        label="Salas activas"
        read={rooms}
        cardPx={STAKE_CARD_PX}
        empty="No hay salas activas en este momento."
      >
        {(room) => (
          <StakeRoomCard
            room={room}
            state={stateOf(room.status)}
            detail={room.visibility === 'public' ? 'Pública' : 'Privada'}
            action="Ver"
            onPress={() => void navigate(paths.ticTacToeRoom(room.code))}
            corner={<CloseButton code={room.code} />}
          />
        )}
      </RoomList>
    </Section>
  )
}
