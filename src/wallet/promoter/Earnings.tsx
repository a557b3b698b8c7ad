/*
 * Reads the promoter's commission summary and shows three totals: overall, from their own activity
 * and from their community. `Totals` also serves as its own loading skeleton, so the layout stays
 * the same when the figures arrive.
 */
import { useQuery } from '@tanstack/react-query'
import { formatFires } from '@/core/format'
import { Stat } from '@/ui/Card'
import { Loaded } from '@/ui/lists/Loaded'
import { Skeleton } from '@/ui/Skeleton'
import type { RuvoCommissionSummary } from '../promoterRecords'
import { promoterQueries } from './queries'

/** What the promoter has earned so far, in total and by source. */
export function Earnings() {
  const read = useQuery(promoterQueries.summary)
  // An answer without a summary becomes an empty object on purpose: undefined would make `Totals`
  // draw its loading state although the read has finished.
  return (
    <Loaded read={read} failure="No pudimos cargar todos tus datos" skeleton={<Totals />}>
      {({ summary }) => <Totals summary={summary ?? {}} />}
    </Loaded>
  )
}

/**
 * A missing `summary` means still loading. The `?? {}` only lets the destructuring work in that
 * case.
 */
function Totals({ summary }: { summary?: Partial<RuvoCommissionSummary['summary']> }) {
  const { total_ruvo_commission, total_ruvo_base, total_ruvo_referral } = summary ?? {}
  const figure = (fires: unknown) =>
    summary ? formatFires(fires) : <Skeleton className="my-1 h-6 w-28" />
  return (
    <div className="grid gap-3 sm:grid-cols-3">
      <Stat
        label="Total comisiones Ruvo"
        value={figure(total_ruvo_commission)}
        note="Suma de todas las operaciones donde fuiste Ruvo."
      />
      <Stat
        label="Por tu propia actividad"
        value={figure(total_ruvo_base)}
        note="Comisión base por ser Ruvo (tus propios retiros/envíos/juegos)."
      />
      <Stat
        label="Por tu comunidad"
        value={figure(total_ruvo_referral)}
        note="Comisión generada por usuarios que entraron con tu link."
      />
    </div>
  )
}
