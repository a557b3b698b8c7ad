/*
 * Shows whether the store's cash box is open and offers the one action that fits, opening or
 * closing it. The status read drives the text, the dot and the button alike, while a second hook
 * carries out the change. A read that failed puts a retry in place of the button, so nobody acts
 * on an unknown state.
 */
import { useQuery } from '@tanstack/react-query'
import { useToday } from '@/core/dates/countdown'
import { formatSince } from '@/core/format'
import type { WireId } from '@/core/wire'
import { cashQueries } from '@/store/money/cashQueries'
import { useCashBox } from '@/store/money/useCashBox'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { hasFailed, Retry } from '@/ui/lists/Loaded'

/** The desk opens the box empty; counted amounts are entered at the till. */
const EMPTY = { usdt: 0, fires: 0, bs: 0, tron: 0 }

export function CashBox({ storeId, canOpenClose }: { storeId: WireId; canOpenClose: boolean }) {
  const status = useQuery(cashQueries.status(storeId))
  // Three cases matter below: an object means open, null means closed, and undefined means that no
  // status has been read yet.
  const session = status.data
  const cash = useCashBox(storeId)
  const today = useToday()
  const isUnreadable = hasFailed(status)
  // The order of the checks counts: a session that is there comes first, then a known null, and
  // only then failure or loading.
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
  // An undefined session also lands on the opening pair, which does no harm because the button is
  // disabled until the status is known.
  const [press, label, busyLabel] = session
    ? [cash.close, 'Cerrar caja', 'Cerrando caja...']
    : [() => void cash.open(EMPTY), 'Abrir caja', 'Abriendo caja...']

  return (
    <Card role="group" aria-label="Caja" className="flex items-center gap-3 py-2 max-sm:w-full">
      <span className={cx('size-2.5 shrink-0 rounded-full', dot)} />
      <div className="min-w-0 flex-1 sm:min-w-44">
        <h3 className="leading-tight font-bold">Caja</h3>
        <p className="text-note text-soft">{line}</p>
        {!canOpenClose && <p className="text-note text-faint">Solo lectura de caja</p>}
      </div>
      {isUnreadable ? (
        <Retry read={status} />
      ) : (
        <Button
          look={session === null ? 'main' : 'quiet'}
          size="small"
          disabled={!canOpenClose || session === undefined}
          isBusy={cash.isChanging}
          onClick={press}
        >
          {cash.isChanging ? busyLabel : label}
        </Button>
      )}
    </Card>
  )
}
