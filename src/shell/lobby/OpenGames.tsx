/*
 * Lists open rooms of two games, each with a way into the room. One query brings both lists, and a
 * game without rooms is left out. The bingo part also offers shortcuts to the transport page, by
 * role, and to the stores of the user's memberships, which it reads with a query of its own. Small
 * helpers turn a room's pot into text.
 */
import { useQuery } from '@tanstack/react-query'
import { Car, Store } from 'lucide-react'
import type { ReactNode } from 'react'
import { useNavigate } from 'react-router'
import { formatAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { positive } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import type { OpenBingoRoom, OpenTicTacToeRoom } from '@/games/rooms/openRooms'
import { allStaffMembershipsQuery, nameAmong } from '@/store/people/staffMemberships'
import { CardButton, Section } from '@/ui/Card'
import { List, ListRow } from '@/ui/lists/List'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { lobbyQueries } from './queries'

/** The text for what a room's winner gets; undefined for nothing. */
function potOf(sign: '💰' | '🪙' | '🔥', amount: unknown): string | undefined {
  // The amount has no known type, so it passes through this check before it is formatted; null
  // means that there is no pot to show.
  const pot = positive(amount)
  return pot === null ? undefined : `${sign} ${formatAmount(pot)}`
}

/**
 * The mode decides which pot counts: "fires" reads pot_fires, whatever pot_coins holds. With a
 * mode other than these two, the row shows no pot.
 */
const ticTacToePot = ({ mode, pot_coins, pot_fires }: OpenTicTacToeRoom) =>
  mode === 'coins' ? potOf('💰', pot_coins) : mode === 'fires' ? potOf('🔥', pot_fires) : undefined

/**
 * Whatever isn't "coins" counts as fires, also a missing currency, unlike the modes above.
 */
const bingoPot = ({ currency_type, total_pot }: OpenBingoRoom) =>
  potOf(currency_type === 'coins' ? '🪙' : '🔥', total_pot)

const Heading = ({ children }: { children: ReactNode }) => (
  <h3 className="font-semibold text-soft">{children}</h3>
)

function TicTacToeRooms({ rooms }: { rooms: OpenTicTacToeRoom[] }) {
  const navigate = useNavigate()
  // The second player's name is what tells the number of players: without it, the row says 1/2.
  return (
    <>
      <Heading>Salas de La Vieja</Heading>
      <List>
        {rooms.map((room) => (
          <ListRow
            key={room.id}
            title={`Sala ${room.code ?? ''}`}
            note={
              <>
                <span className="block">Host: {room.host_username}</span>
                Modo: {room.mode} • {room.player_o_username ? '2/2' : '1/2'} jugadores
              </>
            }
            end={ticTacToePot(room)}
            onPress={() => void navigate(paths.ticTacToeRoom(room.code))}
          />
        ))}
      </List>
    </>
  )
}

function BingoRooms({ rooms }: { rooms: OpenBingoRoom[] }) {
  const { user, hasRole } = useAuth()
  const navigate = useNavigate()
  const { data: memberships = [] } = useQuery(allStaffMembershipsQuery(user?.id))
  // Only an explicit false counts as inactive; a membership that lacks the field is active. Until
  // the query has answered, the list is empty and this is false.
  const worksSomewhere = memberships.some(({ is_active }) => is_active !== false)
  return (
    <>
      <Heading>Salas de Bingo</Heading>
      <div className="grid grid-cols-2 gap-3">
        {hasRole('transportista') && (
          <CardButton onClick={() => void navigate(paths.transport)}>
            <Car className="mb-2 size-6 text-accent" />
            <span className="block font-semibold">Transporte</span>
            <span className="block text-note text-soft">Solicitudes personas/tiendas</span>
          </CardButton>
        )}
        {worksSomewhere &&
          memberships.map((store) => (
            <CardButton key={store.id} onClick={() => void navigate(paths.store(store.store_slug))}>
              <Store className="mb-2 size-6 text-accent" />
              <span className="block font-semibold wrap-anywhere">
                {nameAmong(memberships, store)}
              </span>
            </CardButton>
          ))}
        {rooms.map((room) => (
          <CardButton key={room.id} onClick={() => void navigate(paths.bingoRoom(room.code))}>
            <span className="block font-semibold wrap-anywhere">{room.name}</span>
            <span className="flex flex-wrap justify-between gap-x-2">
              <span className="text-faint">#{room.code}</span>
              <span className="font-semibold">{bingoPot(room)}</span>
            </span>
            <span className="mt-1 block text-note text-soft">
              Host: {room.host_username} • {room.current_players}/{room.max_players} jugadores
            </span>
          </CardButton>
        ))}
      </div>
    </>
  )
}

/** Games that other people are playing now, with buttons to join. */
export function OpenGames() {
  const games = useQuery(lobbyQueries.games)
  const tictactoe = games.data?.tictactoe ?? []
  const bingo = games.data?.bingo ?? []
  // Draws nothing while the first read is under way or when both lists are empty, so that no
  // heading stands above a gap. A failure has to be excepted: it may leave both lists empty too,
  // and would then go unsaid.
  if (tictactoe.length + bingo.length === 0 && !hasFailed(games)) return null
  return (
    <Section title="Partidas Activas">
      {hasFailed(games) && <ReadFailure read={games} failure="No pudimos leer las partidas" />}
      {tictactoe.length > 0 && <TicTacToeRooms rooms={tictactoe} />}
      {bingo.length > 0 && <BingoRooms rooms={bingo} />}
    </Section>
  )
}
