/*
 * Presents the raffles to visitors: general figures, the list of current raffles and a short
 * guide. Only the list is fed by the query made here; GameFigures is just told which game it is
 * for, and the guide is fixed text.
 */
import { useQuery } from '@tanstack/react-query'
import { Ticket } from 'lucide-react'
import { paths } from '@/core/links/paths'
import { Badge } from '@/ui/Badge'
import { formatQuantity } from './pages/formatQuantity'
import { GameCard, GameFigures, GameGuide, LiveGames } from './pages/gameParts'
import { PublicPage } from './pages/PublicPage'
import { publicQueries } from './queries'

const RAFFLES = {
  title: 'Rifas activas ahora',
  loading: 'Cargando rifas...',
  empty: 'No hay rifas activas en este momento.',
  failure: 'No pudimos cargar las rifas',
}
/**
 * The points are steps to follow, so their order matters.
 */
const HOW = {
  title: 'Cómo participar en una rifa en TarvoQOR',
  points: [
    'Crea tu cuenta gratis.',
    'Abre Rifas desde el lobby.',
    'Mira las rifas activas y elige una.',
    'Compra los números que quieras con Fires o Coins.',
    'Espera el sorteo en vivo. Si ganas, el premio se acredita solo.',
  ],
}
const WHY = {
  title: '¿Por qué participar en rifas de TarvoQOR?',
  points: [
    'Rifas verificadas y transparentes.',
    'Premios en Fires o Coins, directo a tu billetera.',
    'Sorteos en vivo, con chat y avisos al instante.',
    'Sin intermediarios: la plataforma garantiza el premio.',
  ],
}

export function RafflesInfoPage() {
  const raffles = useQuery(publicQueries.raffles)
  // In each card a missing price becomes null through its default, so both cases show a dash,
  // while a price of 0 is still formatted as a number. An empty title gives way to the code: "A7"
  // would read "Rifa A7". The badge is good only for the status "open"; any other value, including
  // one added later, shows as a warning.
  return (
    <PublicPage
      title="Rifas Online en Venezuela — TarvoQOR"
      intro="Participa en rifas y sorteos exclusivos: compra tus números con Fires o Coins, mira el sorteo en vivo y cobra tu premio al momento."
      place="raffle"
    >
      <GameFigures
        game="raffles"
        Icon={Ticket}
        labels={{ active: 'Rifas activas', played: 'Sorteos 30 días' }}
      />
      <LiveGames read={raffles} texts={RAFFLES}>
        {({ id, code, title, status, prize_description, ticket_price = null, currency_type }) => (
          <GameCard
            key={id ?? code}
            title={title || `Rifa ${code}`}
            badge={<Badge tone={status === 'open' ? 'good' : 'warning'}>{status}</Badge>}
            link={{ to: paths.publicRaffle(code), text: 'Ver rifa' }}
          >
            Premio: {prize_description || '—'} · Boleto:{' '}
            {ticket_price === null ? '—' : formatQuantity(ticket_price)} {currency_type}
          </GameCard>
        )}
      </LiveGames>
      <GameGuide how={HOW} why={WHY} />
    </PublicPage>
  )
}
