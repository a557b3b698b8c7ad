/*
 * Draws the games page from two sources: posters for the catalog the server returns, and a plain
 * list of further games known to the client. The catalog supplies the texts and player limits,
 * while a local map adds the route and picture by id. A game that the catalog already contains is
 * left out of the lower list, so it doesn't appear twice. Some posters depend on who is signed in.
 */
import { useQuery } from '@tanstack/react-query'
import { Ticket } from 'lucide-react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { Section } from '@/ui/Card'
import { List, ListRow } from '@/ui/lists/List'
import { hasFailed, Loaded } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import type { GameCatalogEntry } from './gameCatalog'
import { GamePoster } from './list/GamePoster'
import { MORE_GAMES } from './moreGames'

/**
 * The catalog entry with this id is filtered out for users who aren't testers.
 */
const ARENA = 'moba_arena'

/**
 * These games need no catalog entry to be shown. Each id must match the server's id for the same
 * game, since the comparison in GamesList relies on it.
 */
const LISTED = [
  ...MORE_GAMES,
  {
    id: 'raffle',
    title: 'Rifas',
    note: 'Compra tu número y espera el sorteo',
    icon: <Ticket className="text-coin" />,
    to: paths.raffles,
  },
]

/**
 * What the client adds to a catalog entry. The fields are spread onto GamePoster after the entry's
 * own, so a name that both sides use takes the value from here.
 */
interface Known {
  to: string
  picture?: string
  tourTarget?: string
}

/**
 * The LISTED games are included too, so that one which moves up into the catalog still gets its
 * route. They come last, and a repeated id in a Map keeps the later value. An id missing here
 * yields undefined, which spreads to nothing: the poster is drawn without a route from this map.
 */
const KNOWN = new Map<string, Known>([
  ['bingo', { to: paths.bingo, picture: 'game-bingo', tourTarget: 'game-card-bingo' }],
  ['tictactoe', { to: paths.ticTacToe, picture: 'game-vieja' }],
  [ARENA, { to: paths.arena, picture: 'game-arena' }],
  ...LISTED.map(({ id, to }) => [id, { to }] as const),
])
/**
 * Holding one of these roles is enough to see the defender poster.
 */
const DEFENDERS = ['admin', 'mavo', 'ruvo']

export function GamesList() {
  const { user, isTester } = useAuth()
  const navigate = useNavigate()
  // The player limits become one label: 2 and 4 give "2-4", while a missing or zero limit is
  // dropped, so 2 alone gives "2".
  const games = useQuery({
    queryKey: ['games'],
    queryFn: ({ signal }) => http.get<GameCatalogEntry[]>('/api/games/list', { signal }),
  })
  // With 'raffle' in the catalog, the raffle row disappears from this list. Before the catalog
  // arrives nothing is removed, but the section below waits for data or a failure. After a failure
  // without data the full list is shown, so these games stay reachable.
  const listed = LISTED.filter((game) => !games.data?.some(({ id }) => id === game.id))
  return (
    <div className="grid gap-4">
      <h1 className="text-title">Juegos</h1>
      <div className="grid gap-3 md:grid-cols-2 md:gap-4">
        <Loaded
          read={games}
          failure="No pudimos leer los juegos"
          skeleton={
            <div
              role="status"
              aria-label="Cargando"
              className="col-span-full grid place-items-center py-24"
            >
              <Spinner className="size-8 text-accent" />
            </div>
          }
        >
          {(entries) =>
            entries
              .filter(({ id }) => id !== ARENA || isTester())
              .map(({ id, min_players, max_players, ...entry }) => (
                <GamePoster
                  key={id}
                  {...entry}
                  {...KNOWN.get(id)}
                  players={[min_players, max_players].filter(Boolean).join('-')}
                />
              ))
          }
        </Loaded>
        {user?.roles.some((role) => DEFENDERS.includes(role)) && (
          <GamePoster
            name="TarvoQOR Revavuzu"
            description="Defiende el servidor central de las amenazas digitales."
            players="1 Jugador"
            action="Revavuzu el Servidor"
            to={paths.defender}
            picture="game-revavuzu"
            isFiery
          />
        )}
      </div>
      {/* Shown once the posters are there: they appear above it and push it away. */}
      {listed.length > 0 && (games.data || hasFailed(games)) && (
        <Section title="Más juegos">
          <List label="Más juegos">
            {listed.map(({ id, to, ...row }) => (
              <ListRow key={id} {...row} onPress={() => void navigate(to)} />
            ))}
          </List>
        </Section>
      )}
    </div>
  )
}
