import type { ReactNode } from 'react'
import { formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { FigureCard } from '@/ui/FigureCard'
import { ProgressBar } from '@/ui/ProgressBar'
import { TitledCard } from '@/ui/TitledCard'
import type { GiftAnalytics } from '../giftRecords'

const rateOf = ({ return_rate }: GiftAnalytics) => `${formatShortAmount(return_rate)}%`

/** How the gifts did, in four figures. */
export const GiftFigures = ({ of: gifts }: { of: GiftAnalytics }) => (
  <FigureCard
    figures={[
      { label: 'Eventos Totales', value: formatShortAmount(gifts.total_events) },
      { label: 'Claims Totales', value: formatShortAmount(gifts.total_claims) },
      { label: 'Usuarios Retornaron', value: formatShortAmount(gifts.users_returned) },
      { label: 'Tasa de Retorno', value: rateOf(gifts) },
    ]}
  />
)

const Line = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="flex justify-between gap-3">
    <dt className="text-soft">{label}</dt>
    <dd className="font-semibold">{children}</dd>
  </div>
)
const LINES = 'grid gap-2.5'
const APART = 'mt-3 border-t border-line pt-3'

/** What was given away, and what came of it. */
export const GiftDistribution = ({ of: gifts }: { of: GiftAnalytics }) => (
  <div className="grid items-start gap-4 lg:grid-cols-2">
    <TitledCard title="💰 Distribución Total (30 días)">
      <div>
        <dl className={LINES}>
          <Line label="Coins Distribuidos">
            🪙 {formatShortAmount(gifts.total_coins_distributed)}
          </Line>
          <Line label="Fires Distribuidos">
            🔥 {formatShortAmount(gifts.total_fires_distributed)}
          </Line>
        </dl>
        <dl className={`${LINES} ${APART}`}>
          <Line label="Coins en Regalos">🪙 {formatShortAmount(gifts.total_coins_gifted)}</Line>
          <Line label="Fires en Regalos">🔥 {formatShortAmount(gifts.total_fires_gifted)}</Line>
        </dl>
      </div>
    </TitledCard>
    <TitledCard title="📈 ROI y Engagement">
      <div>
        <dl className={LINES}>
          <Line label="Tasa de Retorno">{rateOf(gifts)}</Line>
        </dl>
        <ProgressBar label="Tasa de Retorno" percent={Math.min(100, toNumber(gifts.return_rate))} />
        <dl className={LINES}>
          <Line label="Usuarios que Retornaron">{formatShortAmount(gifts.users_returned)}</Line>
          <Line label="Promedio Juegos Después">{formatShortAmount(gifts.avg_games_after)}</Line>
        </dl>
        <dl className={`${LINES} ${APART}`}>
          <Line label="Total Claims">
            {formatShortAmount(toNumber(gifts.total_claims) + toNumber(gifts.total_gift_claims))}
          </Line>
        </dl>
      </div>
    </TitledCard>
  </div>
)
