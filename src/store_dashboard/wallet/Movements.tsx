import { countOf, formatDateTime, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { StoreWalletTransaction } from '@/store/money/storeWallet'
import { Badge } from '@/ui/Badge'
import { Section } from '@/ui/Card'
import { ListRow } from '@/ui/lists/List'
import { atHand, LoadedList } from '@/ui/lists/Loaded'
import { movementLabel } from './walletRules'

export const Movements = ({ rows }: { rows: StoreWalletTransaction[] }) => (
  <Section
    title="Movimientos recientes"
    action={<span className="text-note text-faint">{countOf(rows.length, 'registro')}</span>}
  >
    <LoadedList read={atHand(rows)} label="Movimientos" empty="Aún no hay movimientos registrados.">
      {(row) => {
        const amount = toNumber(row.amount_fires)
        return (
          <ListRow
            key={row.id}
            title={movementLabel(row)}
            note={
              <span className="flex flex-wrap items-center gap-x-2">
                {formatDateTime(row.created_at)}
                {row.order_id && <Badge>Orden #{String(row.order_id).slice(0, 8)}</Badge>}
              </span>
            }
            end={
              <span className={amount < 0 ? 'text-bad' : 'text-good'}>
                {amount < 0 ? '-' : '+'}
                {formatFires(Math.abs(amount))}
              </span>
            }
          />
        )
      }}
    </LoadedList>
  </Section>
)
