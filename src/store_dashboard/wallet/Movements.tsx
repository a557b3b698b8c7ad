/*
 * Lists a store's wallet movements, starting with the last ones, which the parent has already
 * read. Pressing the button for earlier ones switches the list to a query of its own, whose limit
 * grows with each press. The title's count and the list draw on the same reading.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { countOf, formatDateTime, formatFires } from '@/core/format'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import {
  EARLIER_MOVEMENTS,
  LAST_MOVEMENTS,
  type StoreWalletTransaction,
  storeWalletQueries,
} from '@/store/money/storeWallet'
import { Badge } from '@/ui/Badge'
import { Section } from '@/ui/Card'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { ListRow } from '@/ui/lists/List'
import { atHand, LoadedList } from '@/ui/lists/Loaded'
import { movementLabel } from './walletRules'

export function Movements({
  storeId,
  last,
}: {
  storeId: WireId
  /**
   * Comes with the wallet, so the first view costs no request.
   */
  last: readonly StoreWalletTransaction[]
}) {
  // Zero means that nothing earlier has been asked for and `last` is shown.
  const [earlierCount, setEarlierCount] = useState(0)
  // Switched off at zero, when the limit would ask for no rows.
  const earlier = useQuery({
    ...storeWalletQueries.movements(storeId, earlierCount),
    enabled: earlierCount > 0,
  })
  // From the first press on, the query replaces `last` and isn't added to it. Until it has data,
  // the count in the title falls back to the length of `last`.
  const read = earlierCount > 0 ? earlier : atHand(last)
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
          // The sign is written apart from the number, so -12 becomes '-' and the formatted 12.
          // Zero takes the plus sign and the good colour.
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
      <EarlierButton
        read={read}
        limit={earlierCount || LAST_MOVEMENTS}
        onPress={() => setEarlierCount(earlierCount + EARLIER_MOVEMENTS)}
      />
    </Section>
  )
}
