import { formatShortAmount } from '@/core/format'
import { toCents, toNumber } from '@/core/numbers'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import type { FiresSupply } from '../platformRecords'

const fires = (value: unknown) => `🔥 ${formatShortAmount(value)}`

const Line = ({ label, value, isLarge }: { label: string; value: unknown; isLarge?: boolean }) => (
  <div className="flex flex-wrap items-baseline justify-between gap-x-3">
    <dt className={isLarge ? 'font-semibold' : 'text-soft'}>{label}</dt>
    <dd className={cx('ml-auto', isLarge ? 'text-title' : 'font-semibold')}>{fires(value)}</dd>
  </div>
)

/** All Fires that there are, and how many may still be made. */
export function SupplyCard({ supply, className }: { supply: FiresSupply; className?: string }) {
  const { total_max, total_emitted, total_circulating, total_burned, total_reserved } = supply
  const share = toNumber(total_max) && (100 * toNumber(total_emitted)) / toNumber(total_max)
  return (
    <Card
      role="group"
      aria-label="Suministro de Fuegos"
      className={cx('overflow-hidden p-0!', className)}
    >
      <h2 className="px-4 pt-4 text-section">Suministro de Fuegos</h2>
      <dl>
        <div className="grid gap-2.5 p-4 pt-3">
          <Line label="Max Supply (Total Creados)" value={total_max} />
          <Line isLarge label="Fuegos Emitidos" value={total_emitted} />
          <div aria-hidden className="h-2 overflow-hidden rounded-full bg-line">
            <div className="h-full max-w-full bg-fire" style={{ width: `${share}%` }} />
          </div>
          <Line label="Fuegos en Circulación" value={total_circulating} />
          <Line label="Fuegos Quemados 🔥" value={total_burned} />
          <Line label="Fuegos Reservados" value={total_reserved} />
        </div>
        <div className="border-t border-line bg-raised px-4 py-3">
          <Line
            isLarge
            label="Fuegos Disponibles"
            value={(toCents(total_max) - toCents(total_emitted)) / 100}
          />
        </div>
      </dl>
    </Card>
  )
}
