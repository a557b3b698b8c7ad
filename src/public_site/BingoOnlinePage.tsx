/*
 * Public page that presents bingo to visitors: general figures, the rooms active now, and a guide
 * to playing. The rooms are the one thing read here; the page passes the whole query result to
 * LiveGames, together with the texts for its loading, empty and failed states. The remaining
 * content is fixed text held in constants.
 */
import { useQuery } from '@tanstack/react-query'
import { Grid3x3 } from 'lucide-react'
import { formatCount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { Badge } from '@/ui/Badge'
import { formatQuantity } from './pages/formatQuantity'
import { GameCard, GameFigures, GameGuide, LiveGames } from './pages/gameParts'
import { PublicPage } from './pages/PublicPage'
import { publicQueries } from './queries'

/**
 * One text for each state the list can be in, so LiveGames itself needs no words about bingo.
 */
const ROOMS = {
  title: 'Salas activas ahora',
  loading: 'Cargando salas...',
  empty: 'No hay salas activas en este momento.',
  failure: 'No pudimos cargar las salas',
}
const HOW = {
  title: 'Cómo jugar Bingo en TarvoQOR',
  points: [
    'Crea tu cuenta gratis.',
    'Abre Bingo desde el lobby.',
    'Elige una sala activa de 75 o 90 bolas.',
    'Compra tus cartones con Fires o Coins.',
    'Marca tus números y canta ¡BINGO! El premio se acredita solo.',
  ],
}
const WHY = {
  title: '¿Por qué jugar bingo en TarvoQOR?',
  points: [
    'Una plataforma venezolana, con la economía dual de Fires y Coins.',
    'Premios reales, al instante en tu billetera.',
    'Salas públicas y privadas para jugar con tus amigos.',
    'Chat en vivo: aquí nadie juega solo.',
  ],
}

export function BingoOnlinePage() {
  const rooms = useQuery(publicQueries.bingoRooms)
  // A room without a name is titled by its code, such as "Sala 42" for code 42. The code also
  // forms the address of the room, while the id serves just as the key of the row. The currency is
  // printed as the back end names it.
  return (
    <PublicPage
      title="Bingo Online en Venezuela — TarvoQOR"
      intro="Juega con gente de toda Venezuela en salas activas 24/7, de 75 y 90 bolas, con premios en Fires y Coins, cartones automáticos y chat en vivo."
      place="players"
    >
      <GameFigures
        game="bingo"
        Icon={Grid3x3}
        labels={{ active: 'Salas activas', played: 'Partidas 30 días' }}
      />
      <LiveGames read={rooms} texts={ROOMS}>
        {({ id, code, name, mode, player_count, total_pot, currency_type }) => (
          <GameCard
            key={id}
            title={name || `Sala ${code}`}
            badge={<Badge tone="accent">{mode} bolas</Badge>}
            link={{ to: paths.bingoRoom(code), text: 'Ver sala' }}
          >
            Jugadores: {formatCount(player_count)} · Bote: {formatQuantity(total_pot)}{' '}
            {currency_type}
          </GameCard>
        )}
      </LiveGames>
      <GameGuide how={HOW} why={WHY} />
    </PublicPage>
  )
}
