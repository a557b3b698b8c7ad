import { useQuery, useQueryClient } from '@tanstack/react-query'
import { useToday } from '@/core/dates/countdown'
import { formatSince } from '@/core/format'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { cashBox, cashQueries } from '@/store/money/cashQueries'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { hasFailed } from '@/ui/lists/Loaded'

/** Counted amounts are entered at the till; the desk opens an empty box. */
const EMPTY = { usdt: 0, fires: 0, bs: 0, tron: 0 }

export function CashBox({ storeId, canOpenClose }: { storeId: WireId; canOpenClose: boolean }) {
  const queryClient = useQueryClient()
  const query = cashQueries.status(storeId)
  const status = useQuery(query)
  const session = status.data
  // A refusal mostly means that the till was faster.
  const rereading = { refreshes: [query.queryKey] as const, onFailure: () => void status.refetch() }
  const opening = useWrite({
    ...rereading,
    send: () => cashBox.open(storeId, EMPTY),
    success: 'Caja abierta',
    failure: 'No se pudo abrir la caja',
    onSuccess: (answer) => queryClient.setQueryData(query.queryKey, answer?.session),
  })
  const closing = useWrite({
    ...rereading,
    send: () => cashBox.close(storeId, status.data),
    success: 'Caja cerrada',
    failure: 'No se pudo cerrar la caja',
    onSuccess: () => queryClient.setQueryData(query.queryKey, null),
  })

  const today = useToday()
  const isUnreadable = hasFailed(status)
  const [dot, line] = session
    ? [
        'bg-good motion-safe:animate-pulse',
        `Caja abierta desde ${formatSince(session.opened_at, today)}`,
      ]
    : session === null
      ? ['bg-bad', 'Caja cerrada actualmente.']
      : isUnreadable
        ? ['bg-coin', 'No se pudo leer el estado de la caja.']
        : ['bg-faint', 'Cargando estado de caja...']
  const [write, label, busyLabel] = session
    ? [closing, 'Cerrar caja', 'Cerrando caja...']
    : [opening, 'Abrir caja', 'Abriendo caja...']

  return (
    <Card role="group" aria-label="Caja" className="flex items-center gap-3 py-2 max-sm:w-full">
      <span className={cx('size-2.5 shrink-0 rounded-full', dot)} />
      <div className="min-w-0 flex-1 sm:min-w-44">
        <h3 className="leading-tight font-bold">Caja</h3>
        <p className="text-note text-soft">{line}</p>
        {!canOpenClose && <p className="text-note text-faint">Solo lectura de caja</p>}
      </div>
      {isUnreadable ? (
        <Button
          look="quiet"
          size="small"
          isBusy={status.isFetching}
          onClick={() => void status.refetch()}
        >
          Reintentar
        </Button>
      ) : (
        <Button
          look={session === null ? 'main' : 'quiet'}
          size="small"
          disabled={!canOpenClose || session === undefined}
          isBusy={write.isRunning}
          onClick={() => write.run()}
        >
          {write.isRunning ? busyLabel : label}
        </Button>
      )}
    </Card>
  )
}
