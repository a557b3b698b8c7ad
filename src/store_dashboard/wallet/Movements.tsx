import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { countOf, formatDateTime, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import {
  LAST_MOVEMENTS,
  type StoreWalletTransaction,
  storeWalletQueries,
} from '@/store/money/storeWallet'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { ListRow } from '@/ui/lists/List'
import { atHand, LoadedList } from '@/ui/lists/Loaded'
import { movementLabel } from './walletRules'

export function Movements({
  storeId,
  last,
}: {
  storeId: WireId
  last: readonly StoreWalletTransaction[]
}) {
  const [showsEarlier, setShowsEarlier] = useState(false)
  const earlier = useQuery({ ...storeWalletQueries.movements(storeId), enabled: showsEarlier })
  const read = showsEarlier ? earlier : atHand(last)
  return (
    <Section
      title="Movimientos recientes"
      action={
        <span className="text-note text-faint">
          {countOf((read.data ?? last).length, 'registro')}
        </span>
      }
    >
      <LoadedList
        read={read}
        failure="No se pudieron cargar los movimientos."
        label="Movimientos"
        empty="Aún no hay movimientos registrados."
      >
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
      {!showsEarlier && last.length >= LAST_MOVEMENTS && (
        <Button look="quiet" onClick={() => setShowsEarlier(true)}>
          Ver anteriores
        </Button>
      )}
    </Section>
  )
}
