/*
 * Lists the rooms of the signed-in user as rows. The query gives the rooms, LoadedList gets the
 * views for loading, failure and an empty list, and two tables turn a room's game and status into
 * a label, an icon, a path and a badge. Pressing a row opens the room, if its game has a path.
 */
import { useQuery } from '@tanstack/react-query'
import { Dices, Grid3x3, Hash, Swords, Ticket } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { Badge } from '@/ui/Badge'
import { Card, Section } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { lobbyQueries } from './queries'

interface Game {
  label: string
  icon: ReactNode
  /**
   * Left out where there is no page to open: the row then gets no onPress.
   */
  path?: (code: string) => string
}

/**
 * Keyed by a room's game_type. A game that is missing here still gets a row, through OTHER_GAME,
 * but one that leads nowhere.
 */
const GAMES: Record<string, Game> = {
  tictactoe: {
    label: 'TicTacToe',
    icon: <Hash className="text-accent" />,
    path: paths.ticTacToeRoom,
  },
  bingo: { label: 'Bingo', icon: <Grid3x3 className="text-fire" />, path: paths.bingoRoom },
  caida: { label: 'Caída', icon: <Dices className="text-good" />, path: paths.caidaRoom },
  roulette: { label: 'Ruleta', icon: <Dices className="text-bad" />, path: paths.rouletteRoom },
  poker: { label: 'Poker', icon: <Dices className="text-special" />, path: paths.pokerTable },
  moba_arena: {
    label: 'Dizurede Zezad',
    icon: <Swords className="text-accent" />,
    path: paths.arenaRoom,
  },
  raffle: { label: 'Rifa', icon: <Ticket className="text-coin" />, path: paths.raffle },
}
const OTHER_GAME: Game = { label: 'Sala', icon: <Dices /> }

/**
 * Three statuses share one name. A status that isn't listed shows no badge, instead of its raw
 * value.
 */
const STATUS_NAMES: Record<string, string> = {
  waiting: 'Esperando',
  playing: 'En juego',
  in_progress: 'En juego',
  active: 'En juego',
  pending: 'Pendiente',
}

/** The game rooms and raffles that the user takes part in. */
export function MyRooms() {
  const { user } = useAuth()
  const navigate = useNavigate()
  const rooms = useQuery(lobbyQueries.myRooms(user?.id))
  return (
    <Section title="Mis Salas Activas">
      <LoadedList
        label="Mis Salas Activas"
        read={rooms}
        failure="No pudimos leer tus salas"
        skeleton={
          <Card className="flex h-36 items-center justify-center gap-3 text-soft">
            <Spinner /> Cargando salas...
          </Card>
        }
        empty={
          <Card className="grid h-36 place-content-center p-0">
            <EmptyState title="No tienes salas activas">
              ¡Crea una sala o únete a una existente!
            </EmptyState>
          </Card>
        }
      >
        {({ game_type, code, host_username, status }) => {
          // A room with game_type "chess" would read "Sala" beside plain dice, and its path would
          // be undefined.
          const { label, icon, path } = GAMES[game_type] ?? OTHER_GAME
          const statusName = STATUS_NAMES[status]
          // The key joins game and code, so that rooms of two games may have the same code:
          // tictactoe-7 and bingo-7 are two rows.
          return (
            <ListRow
              key={`${game_type}-${code}`}
              icon={icon}
              title={
                <>
                  {label} <span className="font-medium text-faint">#{code}</span>
                </>
              }
              note={host_username && `Host: ${host_username}`}
              end={statusName && <Badge>{statusName}</Badge>}
              onPress={path && (() => void navigate(path(code)))}
            />
          )
        }}
      </LoadedList>
    </Section>
  )
}
