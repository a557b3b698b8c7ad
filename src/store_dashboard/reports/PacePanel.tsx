/*
 * Compares the day's sales so far with a target and shows where the day is likely to end. The
 * sales total and an hour go through paceOf, and its result feeds both the projected close in the
 * header and the three figures below. As partOf wraps that result as a read, the panel handles
 * loading and failure as for any other report.
 */
import { formatPercent, formatUsd } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Figure, FigureRows } from '@/ui/FigureCard'
import { partOf } from '@/ui/lists/Loaded'
import { paceOf } from './pace'
import { Panel } from './Panel'
import type { Reports } from './useReports'

export function PacePanel({ kpi }: Pick<Reports, 'kpi'>) {
  // The hour is that of the last successful read, not of the render. Sales read at 10 and drawn
  // again at 14 are still measured against 10, or the pace would seem to drop without any new
  // figures.
  const hour = new Date(kpi.dataUpdatedAt).getHours()
  // achieved is a fraction and sets the width of the bar: 0.4 fills 40%.
  const read = partOf(kpi, ({ totals }) => paceOf(toNumber(totals?.total_sales_usdt), hour))
  return (
    <Panel
      title="Progreso diario y proyección"
      note="Meta dinámica, ritmo acumulado y cierre proyectado."
      aside={
        <>
          Cierre proyectado
          <span className="block text-section text-ink">
            {read.data ? formatUsd(read.data.projected) : '–'}
          </span>
        </>
      }
      read={read}
      height="h-22"
      className="@3xl:col-span-2"
    >
      {({ target, achieved, expected, elapsed, pace }) => (
        <FigureRows className="@lg:*:basis-1/4">
          <Figure
            label="Meta del día"
            value={formatUsd(target)}
            className="@max-lg:basis-full!"
            note={
              <>
                <span className="mb-1 block h-1.5 rounded-full bg-line">
                  <span
                    className="block h-full rounded-full bg-accent"
                    style={{ width: `${achieved * 100}%` }}
                  />
                </span>
                Cumplimiento: {formatPercent(achieved)}
              </>
            }
          />
          <Figure
            label="Debería llevar"
            value={formatUsd(expected)}
            note={`Tiempo transcurrido: ${formatPercent(elapsed)}`}
          />
          <Figure
            label="Ritmo actual"
            value={formatPercent(pace)}
            colour={pace >= 1 ? 'text-good' : 'text-coin'}
            note="vs esperado a esta hora"
          />
        </FigureRows>
      )}
    </Panel>
  )
}
