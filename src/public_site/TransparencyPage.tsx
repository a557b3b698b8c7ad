/*
 * Publishes the platform's figures as tiles, followed by a fixed explanation of its two currencies
 * and the time of the reading. The statistics come from one query; tilesOf turns them into tiles,
 * and everything below the introduction appears only once Loaded hands them over.
 */
import { useQuery } from '@tanstack/react-query'
import { Activity, Coins, Flame, Gamepad2, Trophy, Users } from 'lucide-react'
import { formatMoment } from '@/core/format'
import { paths } from '@/core/links/paths'
import { Card } from '@/ui/Card'
import { Loaded } from '@/ui/lists/Loaded'
import { formatQuantity } from './pages/formatQuantity'
import { Loading, PublicPage } from './pages/PublicPage'
import { type Tile, Tiles } from './pages/Tiles'
import { publicQueries } from './queries'
import type { PublicStats } from './records'

/**
 * A figure that is absent goes to formatQuantity as undefined, which makes that function
 * responsible for what an unknown value looks like.
 */
const tile = (label: string, Icon: Tile['Icon'], value?: number, caption?: string): Tile => ({
  label,
  Icon,
  value: formatQuantity(value),
  caption,
})

/**
 * Each group may be missing, so a partial answer still yields all six tiles, in two rows of three
 * on wider screens. The argument itself must be an object because it is destructured, which is why
 * the page passes `{}` when there are no statistics.
 */
const tilesOf = ({ economy, users, games, prizes }: PublicStats) => [
  tile('Fires en circulación', Flame, economy?.totalFiresCirculation, 'Moneda premium de TarvoQOR'),
  tile(
    'Coins en circulación',
    Coins,
    economy?.totalCoinsCirculation,
    'Moneda de recompensa y juegos',
  ),
  tile('Usuarios activos', Users, users?.active7Days, 'Con actividad en los últimos 7 días'),
  tile('Usuarios online ahora', Activity, users?.onlineNow),
  tile('Partidas 30 días', Gamepad2, games?.playedLast30Days?.total),
  tile('Premios 30 días (Fires)', Trophy, prizes?.distributedLast30Days),
]

/**
 * Takes no figures, so a change in how the currencies work has to be written into this text by
 * hand.
 */
function DualEconomy() {
  return (
    <Card className="grid gap-3 text-soft lg:p-6">
      <h2 className="text-section text-ink">¿Qué es la economía dual de TarvoQOR?</h2>
      <p>Usamos dos monedas digitales para impulsar la participación y premiar a quienes están.</p>
      <ul className="grid gap-3 md:grid-cols-2">
        <li className="rounded-field bg-raised p-4">
          <strong className="text-fire">Fires:</strong> la moneda premium. Sirve en tiendas,
          delivery, rifas, bingo y compras, y se adquiere por transferencia bancaria o con
          criptomonedas.
        </li>
        <li className="rounded-field bg-raised p-4">
          <strong className="text-coin">Coins:</strong> la moneda de recompensa. Se gana jugando,
          invitando amigos, cumpliendo misiones y participando en la comunidad.
        </li>
      </ul>
      <p>
        La emisión y la circulación se actualizan en tiempo real, y cada transacción queda en el
        libro contable interno de la plataforma.
      </p>
    </Card>
  )
}

export function TransparencyPage() {
  const read = useQuery(publicQueries.stats)
  // The moment when this browser last received the data, not when the server worked out the
  // figures. A cached answer therefore shows its earlier time. It is 0 until the first success,
  // but is used only within Loaded's content.
  const readAt = read.dataUpdatedAt
  return (
    <PublicPage
      title="Transparencia — Economía TarvoQOR"
      intro="Cuentas claras: estas son, en tiempo real, las cifras de la economía dual, los usuarios activos, las partidas jugadas y los premios pagados."
      place="roofs"
    >
      <Loaded
        read={read}
        failure="No pudimos cargar las métricas"
        skeleton={<Loading>Cargando métricas...</Loading>}
      >
        {(stats) => (
          <>
            <Tiles className="sm:grid-cols-3" tiles={tilesOf(stats ?? {})} />
            <DualEconomy />
            <div className="grid gap-1 text-center text-note text-soft">
              <p>Datos actualizados: {formatMoment(readAt)}</p>
              <p>
                Para consultas detalladas sobre el modelo económico, comisiones y distribución,
                visita nuestro{' '}
                <a href={paths.marketing} className="text-accent underline">
                  centro de mercadeo
                </a>
                .
              </p>
            </div>
          </>
        )}
      </Loaded>
    </PublicPage>
  )
}
