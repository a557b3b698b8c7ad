/*
 * Shows the tap counts and two rankings of referrers beside the statistics tables. All of it comes
 * from the one `ReferralStats` object in the props, with no read or state here. Both rankings go
 * through `Top`, which differs only in its rows, its figure and its text for an empty list.
 */
import type { ReactNode } from 'react'
import { formatAmount, formatCount } from '@/core/format'
import { Figures } from '@/ui/Figures'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import type { ReferralStats, TopReferrer } from '../referralRecords'

/**
 * Generic in the row, so that `figureOf` can read a field that only one ranking has, such as
 * `total_referrals` or `total_commission`.
 */
function Top<Row extends TopReferrer>({
  title,
  rows,
  figureOf,
  empty,
}: {
  title: string
  /**
   * The order is kept as received; nothing here sorts by the figure.
   */
  rows: readonly Row[] | undefined
  figureOf: (row: Row) => ReactNode
  empty: string
}) {
  // Tests for a real array at run time, as the type can't vouch for the response. Undefined, null
  // or an object all end as an empty list and show the `empty` text instead of failing in `map`.
  const people = Array.isArray(rows) ? (rows as readonly Row[]) : []
  return (
    <TitledCard title={title}>
      {people.length === 0 ? (
        <QuietLine>{empty}</QuietLine>
      ) : (
        <ol aria-label={title} className="divide-y divide-line">
          {people.map((row) => (
            <li key={row.id} className="flex items-center justify-between gap-3 py-2.5">
              <span className="min-w-0 wrap-anywhere">
                <b className="font-semibold">{row.display_name || row.username}</b>
                <span className="block text-note text-soft">@{row.username}</span>
              </span>
              <b>{figureOf(row)}</b>
            </li>
          ))}
        </ol>
      )}
    </TitledCard>
  )
}

/** The best referrers, and how often they contact the people they invited. */
export const SideCards = ({
  of: { taps, top_referrers_by_count, top_referrers_by_commission },
}: {
  of: ReferralStats
}) => (
  <>
    <TitledCard title="Taps">
      {taps ? (
        <Figures
          figures={[
            { label: 'Total', value: formatCount(taps.total) },
            { label: 'Últimas 24h', value: formatCount(taps.last_24h) },
            { label: 'Últimos 7 días', value: formatCount(taps.last_7d) },
            { label: 'Últimos 30 días', value: formatCount(taps.last_30d) },
          ]}
        />
      ) : (
        <QuietLine>Sin datos de taps aún.</QuietLine>
      )}
    </TitledCard>
    <Top
      title="Top referidores (cantidad)"
      rows={top_referrers_by_count}
      figureOf={({ total_referrals }) => formatCount(total_referrals)}
      empty="Aún no hay usuarios con referidos."
    />
    <Top
      title="Top referidores (comisión)"
      rows={top_referrers_by_commission}
      figureOf={({ total_commission }) => formatAmount(total_commission)}
      empty="Sin comisiones registradas todavía."
    />
  </>
)
