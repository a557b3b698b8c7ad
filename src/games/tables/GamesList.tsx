import { useQuery } from '@tanstack/react-query'
import { paths } from '@/core/links/paths'
import { http } from '@/core/net/http'
import { useAuth } from '@/core/session/session'
import { Loaded } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import type { GameCatalogEntry } from './gameCatalog'
import { GamePoster } from './list/GamePoster'

const KNOWN = new Map([
  ['bingo', { to: paths.bingo, picture: 'game-bingo', tourTarget: 'game-card-bingo' }],
  ['tictactoe', { to: paths.ticTacToe, picture: 'game-vieja' }],
  ['moba_arena', { to: paths.arena, picture: 'game-arena' }],
])
const DEFENDERS = ['admin', 'mavo', 'ruvo']

export function GamesList() {
  const { user } = useAuth()
  const games = useQuery({
    queryKey: ['games'],
    queryFn: ({ signal }) => http.get<GameCatalogEntry[]>('/api/games/list', { signal }),
  })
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
            entries.map(({ id, min_players, max_players, ...entry }) => (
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
    </div>
  )
}
