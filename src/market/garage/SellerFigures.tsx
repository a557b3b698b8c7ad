/*
 * Shows a seller's views against a fixed goal, the clicks and the month's income as three tiles.
 * It is display only: the figures arrive in `stats`, and nothing is fetched or kept here.
 */
import { Eye, MousePointerClick, Wallet } from 'lucide-react'
import type { ReactNode } from 'react'
import { formatCount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Stat } from '@/ui/Card'
import { ProgressBar } from '@/ui/ProgressBar'
import type { GarageSaleStats } from '../garageRecords'
import { priceText } from './listings'

const VIEWS_GOAL = 50

const named = (icon: ReactNode, name: string) => (
  <span className="flex items-center gap-2 [&>svg]:size-4 [&>svg]:text-accent">
    {icon}
    {name}
  </span>
)

/** How many people a seller's posts reach. */
export function SellerFigures({ stats }: { stats: GarageSaleStats }) {
  // The raw value may be absent, and the division and the comparison with the goal need a plain
  // number.
  const views = toNumber(stats.views)
  // Capped, so that views beyond the goal don't overfill the bar: 20 views give 40, 50 give 100,
  // and 80 would give 160 but stay at 100.
  const percent = Math.min((views / VIEWS_GOAL) * 100, 100)
  return (
    <div className="grid grid-cols-2 gap-3 md:grid-cols-3">
      <Stat
        className="max-md:col-span-2"
        label={named(<Eye />, 'Vistas Únicas')}
        value={
          <>
            {formatCount(views)} <span className="text-section text-faint">/ {VIEWS_GOAL}</span>
          </>
        }
        note={
          <>
            <ProgressBar label="Meta de vistas" percent={percent} />
            {views < VIEWS_GOAL
              ? `Necesitas ${VIEWS_GOAL} vistas para mantener activo tu producto`
              : '¡Meta alcanzada!'}
          </>
        }
      />
      <Stat
        label={named(<MousePointerClick />, 'Clics de Conversión')}
        value={formatCount(stats.clicks)}
        note="Usuarios interesados"
      />
      <Stat
        label={named(<Wallet />, 'Ingresos del Mes')}
        value={priceText(stats.revenue)}
        note="Total generado"
      />
    </div>
  )
}
