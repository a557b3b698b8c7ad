/*
 * Shows how many numbers are picked and what they cost, with buttons to clear or reserve them. It
 * holds no state of its own: the selection comes from useSelection, and the bar is gone while
 * nothing is picked.
 */
import { X } from 'lucide-react'
import { useDeferredValue } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Docked } from '@/ui/Dock'
import { IconButton } from '@/ui/IconButton'
import { everyPrice } from '../purchase/prices'
import { useBsPerUsd } from '../purchase/useBsPerUsd'
import type { Raffle } from '../records'
import type { Selection } from './useSelection'

export function SelectionBar({ raffle, selection }: { raffle: Raffle; selection: Selection }) {
  const { selectedNumbers, isReserving, clear, reserve } = selection
  // Deferred, so that the tapped number is painted first: opening this bar lays out the whole page
  // again.
  const count = useDeferredValue(selectedNumbers.length)
  // Worked out from the deferred count, so the count and the total shown agree. The rate hook must
  // run before the early return below, as React needs the same hooks in the same order on every
  // render.
  const total = everyPrice(raffle, count, useBsPerUsd())
  if (count === 0) return null
  return (
    <Docked at="middle">
      <section aria-label="Tu selección" className="flex items-center gap-2">
        <IconButton
          isPlain
          className="-ml-3"
          label="Limpiar selección"
          icon={<X />}
          disabled={isReserving}
          onClick={clear}
        />
        <div className="w-0 min-w-28 flex-1 text-note text-soft">
          <p>
            Seleccionados: <b className="text-ink">{count}</b>
          </p>
          <p className="text-balance">
            Total:{' '}
            <b className={cx('text-ink', raffle.mode !== 'prize' && 'text-section')}>{total}</b>
          </p>
        </div>
        <Button isBusy={isReserving} onClick={() => void reserve()}>
          Comprar
        </Button>
      </section>
    </Docked>
  )
}
