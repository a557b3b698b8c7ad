/*
 * Shows the gift statistics in two pieces: a compact card of four figures, and a pair of cards
 * with amounts and engagement. Both take the same analytics record as a prop and only format it,
 * so reading and failure are left to the caller. The return rate passes through rateOf wherever it
 * appears as text, while its bar is capped at 100: a rate of 130 fills the bar but still reads as
 * 130%. Total Claims adds event claims and gift claims, so 40 and 5 give 45, more than the 40
 * under Claims Totales.
 */
import { formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { Card } from '@/ui/Card'
import { Figure } from '@/ui/FigureCard'
import { ProgressBar } from '@/ui/ProgressBar'
import { TitledCard } from '@/ui/TitledCard'
import type { GiftAnalytics } from '../giftRecords'
import { FigureLines } from '../shared/FigureLines'

/**
 * The rate is already a percentage, so it isn't multiplied: 25 becomes "25%". Both cards call
 * this, which keeps their texts equal.
 */
const rateOf = ({ return_rate }: GiftAnalytics) => `${formatShortAmount(return_rate)}%`

/** The results of the gifts in four figures. */
export const GiftFigures = ({ of: gifts }: { of: GiftAnalytics }) => (
  // In two columns on a phone, so that the first rule stays in sight.
  <Card className="grid grid-cols-2 gap-x-4 gap-y-3 sm:grid-cols-4">
    <Figure label="Eventos Totales" value={formatShortAmount(gifts.total_events)} />
    <Figure label="Claims Totales" value={formatShortAmount(gifts.total_claims)} />
    <Figure label="Usuarios Retornaron" value={formatShortAmount(gifts.users_returned)} />
    <Figure label="Tasa de Retorno" value={rateOf(gifts)} />
  </Card>
)

/**
 * Sets a second group of lines off from the one above it with a rule and some space.
 */
const APART = 'mt-3 border-t border-line pt-3'

/** How much was given away, and how many users came back. */
export const GiftDistribution = ({ of: gifts }: { of: GiftAnalytics }) => (
  <div className="grid items-start gap-4 lg:grid-cols-2">
    <TitledCard title="💰 Distribución Total (30 días)">
      <div>
        <FigureLines
          of={[
            ['Coins Distribuidos', `🪙 ${formatShortAmount(gifts.total_coins_distributed)}`],
            ['Fires Distribuidos', `🔥 ${formatShortAmount(gifts.total_fires_distributed)}`],
          ]}
        />
        <FigureLines
          className={APART}
          of={[
            ['Coins en Regalos', `🪙 ${formatShortAmount(gifts.total_coins_gifted)}`],
            ['Fires en Regalos', `🔥 ${formatShortAmount(gifts.total_fires_gifted)}`],
          ]}
        />
      </div>
    </TitledCard>
    <TitledCard title="📈 ROI y Engagement">
      <div>
        <FigureLines of={[['Tasa de Retorno', rateOf(gifts)]]} />
        <ProgressBar label="Tasa de Retorno" percent={Math.min(100, toNumber(gifts.return_rate))} />
        <FigureLines
          of={[
            ['Usuarios que Retornaron', formatShortAmount(gifts.users_returned)],
            ['Promedio Juegos Después', formatShortAmount(gifts.avg_games_after)],
          ]}
        />
        <FigureLines
          className={APART}
          of={[
            [
              'Total Claims',
              formatShortAmount(toNumber(gifts.total_claims) + toNumber(gifts.total_gift_claims)),
            ],
          ]}
        />
      </div>
    </TitledCard>
  </div>
)
