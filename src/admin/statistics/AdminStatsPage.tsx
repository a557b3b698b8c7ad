/*
 * Shows the platform's statistics as a grid of cards and asks for them again by polling. The page
 * hands the loaded stats to the figures, and passes the settlement card in as their child only
 * when the signed-in user's id is among the owner identities. That child also decides the desktop
 * layout: without it, other cards spread into the third column. The small card components only
 * arrange what they are given, while counts and amounts are turned into text by the shared
 * formatters.
 */
import { useQuery } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { formatAmount, formatCount, formatShortAmount } from '@/core/format'
import { getBackendErrorMessage } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { useAuth } from '@/core/session/session'
import { OWNER_IDENTITIES } from '@/core/settings'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Loaded } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { adminStatsQuery } from '../platformQueries'
import type { AdminStats } from '../platformRecords'
import { FigureLines } from '../shared/FigureLines'
import { SectionHead } from '../shared/SectionHead'
import { SettlementCard } from './SettlementCard'
import { SupplyCard } from './SupplyCard'

/** The console's first page: the platform's figures and, for its owner, payments from the pools. */
export function AdminStatsPage() {
  const read = useQuery({ ...adminStatsQuery, refetchInterval: pollEvery(15_000) })
  const { user } = useAuth()
  // The ids are compared as text, so the user's tg_id is turned into a string first. Without a
  // user the search is for the text 'undefined', which is no real id, so ownerId stays undefined
  // and the settlement card is left out.
  const ownerId = OWNER_IDENTITIES.find((id) => id === String(user?.tg_id))
  return (
    <Loaded
      read={read}
      failure="Error al cargar estadísticas"
      detail={getBackendErrorMessage(read.error)}
      skeleton={<PageSpinner />}
    >
      {(stats) => (
        <>
          <SectionHead title="Panel de Administración" />
          <div className="grid gap-4 md:grid-cols-2 xl:grid-cols-[5fr_4fr_6fr] xl:grid-rows-[auto_auto_1fr]">
            <Figures stats={stats}>
              {ownerId && (
                <div className="md:col-span-2 md:row-start-4 xl:col-span-1 xl:col-start-3 xl:row-span-3 xl:row-start-1">
                  <SettlementCard ownerId={ownerId} />
                </div>
              )}
            </Figures>
          </div>
        </>
      )}
    </Loaded>
  )
}

/**
 * The title serves both as the visible heading and as the accessible name of the group, so the two
 * can't drift apart.
 */
const Titled = ({
  title,
  className,
  children,
}: {
  title: string
  className?: string
  children: ReactNode
}) => (
  <Card role="group" aria-label={title} className={className}>
    <h2 className="mb-3 text-section">{title}</h2>
    {children}
  </Card>
)

/** Large figures above their names. */
const Counts = ({ of: counts }: { of: readonly (readonly [label: string, count: unknown])[] }) => (
  <dl className="grid grid-cols-2 gap-x-4">
    {counts.map(([label, count]) => (
      <div key={label} className="flex flex-col-reverse justify-end">
        <dt className="text-note text-soft">{label}</dt>
        <dd className="text-figure">{formatCount(count)}</dd>
      </div>
    ))}
  </dl>
)

/** The figures. `children` stand among them on a phone, and beside them on a desktop. */
function Figures({ stats, children }: { stats: AdminStats; children: ReactNode }) {
  // Each section is read with `?.` or a fallback below, so a section missing from the reply hands
  // undefined figures to the formatters instead of throwing here.
  const { users, supply, economy, games, tower_defense: defence } = stats
  // Gives the class only when there are no children, and false otherwise. At xl the settlement
  // card takes rows 1 to 3 of the third column. Without it, the economy card takes rows 1 and 2
  // there, Tower Defense takes row 3, and the supply card stretches over rows 2 and 3 of the first
  // two columns. These places depend on each other, so moving one card means checking both layouts
  // for overlaps and gaps.
  const fills = (place: string) => !children && place
  return (
    <>
      <Titled title="Usuarios" className="md:col-start-1 md:row-start-1">
        <Counts
          of={[
            ['Total Usuarios', users?.total_users],
            ['Activos 24h', users?.active_users_24h],
          ]}
        />
      </Titled>
      <SupplyCard
        supply={supply ?? {}}
        className={cx(
          'md:col-span-2 md:col-start-1 md:row-start-2',
          fills('xl:row-span-2 xl:row-start-2'),
        )}
      />
      <Titled
        title="Economía de Monedas"
        className={cx(
          'md:col-start-1 md:row-start-3',
          fills('xl:col-start-3 xl:row-span-2 xl:row-start-1'),
        )}
      >
        <FigureLines
          of={[
            ['Total Coins en Circulación', `💰 ${formatCount(economy?.total_coins_circulation)}`],
            ['Total Fires en Wallets', `🔥 ${formatShortAmount(economy?.total_fires_circulation)}`],
            ['Promedio Coins/Usuario', `💰 ${formatAmount(economy?.avg_coins_balance)}`],
            ['Promedio Fires/Usuario', `🔥 ${formatAmount(economy?.avg_fires_balance)}`],
          ]}
        />
      </Titled>
      {children}
      <Titled title="Juegos Activos" className="md:col-start-2 md:row-start-1">
        <Counts
          of={[
            ['Rifas', games?.active_raffles],
            ['Salas de Bingo', games?.active_bingo_rooms],
          ]}
        />
      </Titled>
      <Titled
        title="Tower Defense"
        className={cx('md:col-start-2 md:row-start-3', fills('xl:col-start-3'))}
      >
        <FigureLines
          of={[
            ['Planetas', formatCount(defence?.total_planets)],
            ['Construcciones', formatCount(defence?.total_buildings)],
            ['Recaudación (Coins)', `💰 ${formatShortAmount(defence?.total_revenue_coins)}`],
            ['Recaudación (Fuegos)', `🔥 ${formatAmount(defence?.platform_market_revenue_fires)}`],
          ]}
        />
      </Titled>
    </>
  )
}
