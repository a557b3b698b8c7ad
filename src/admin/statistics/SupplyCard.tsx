/*
 * Draws the supply of Fires as a card: the maximum, the emitted part with a bar, and what remains
 * available. The bar and the remainder are worked out here from the maximum and the emitted total,
 * while the other figures are shown as received.
 */
import { formatShortAmount } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import type { FiresSupply } from '../platformRecords'
import { FigureLines } from '../shared/FigureLines'

const fires = (value: unknown) => `🔥 ${formatShortAmount(value)}`

/** A main figure, larger than the others. */
const Figure = ({ label, value }: { label: string; value: unknown }) => (
  <dl className="flex flex-wrap items-baseline justify-between gap-x-3">
    <dt className="font-semibold">{label}</dt>
    <dd className="ml-auto text-title">{fires(value)}</dd>
  </dl>
)

/** How many Fires exist, and how many may still be made. */
export function SupplyCard({ supply, className }: { supply: FiresSupply; className?: string }) {
  const { total_max, total_emitted, total_circulating, total_burned, total_reserved } = supply
  // A maximum of 0 gives 0 at once, which avoids a division by zero in the bar's width. With 250
  // emitted of 1000, the share is 25. A share above 100 is held to the track by `max-w-full`.
  const share = toNumber(total_max) && (100 * toNumber(total_emitted)) / toNumber(total_max)
  // The available figure is the maximum less all emitted Fires, burned ones included if they count
  // as emitted. The subtraction is done on the results of toCents, then divided by 100.
  return (
    <Card
      role="group"
      aria-label="Suministro de Fuegos"
      className={cx('overflow-hidden p-0!', className)}
    >
      <h2 className="px-4 pt-4 text-section">Suministro de Fuegos</h2>
      <div className="grid gap-2.5 p-4 pt-3">
        <FigureLines of={[['Max Supply (Total Creados)', fires(total_max)]]} />
        <Figure label="Fuegos Emitidos" value={total_emitted} />
        <div aria-hidden className="h-2 overflow-hidden rounded-full bg-line">
          <div className="h-full max-w-full bg-fire" style={{ width: `${share}%` }} />
        </div>
        <FigureLines
          of={[
            ['Fuegos en Circulación', fires(total_circulating)],
            ['Fuegos Quemados 🔥', fires(total_burned)],
            ['Fuegos Reservados', fires(total_reserved)],
          ]}
        />
      </div>
      <div className="border-t border-line bg-raised px-4 py-3">
        <Figure
          label="Fuegos Disponibles"
          value={(toCents(total_max) - toCents(total_emitted)) / 100}
        />
      </div>
    </Card>
  )
}
