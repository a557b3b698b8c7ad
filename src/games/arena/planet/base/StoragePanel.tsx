/*
 * Counts the stored Coins on between two reads of the state and lets the player claim them. The
 * running amount is worked out anew each second from the last state, the time of that read and the
 * current time, and it feeds both the text and the bar. It is for display only: the claim sends no
 * amount, and the success message uses the one in the answer.
 */
import { useNow } from '@/core/dates/countdown'
import { formatAmount, formatCount, formatDecimals } from '@/core/format'
import type { PlanetState } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { claimStorage } from '../calls'
import { usePlanetWrite } from '../usePlanetWrite'
import { percentFull, inStorage } from './production'

/** The Coins that the base has mined, counted on each second, and the button to claim them. */
export function StoragePanel({ state, readAt }: { state: PlanetState; readAt: number }) {
  // `isStorageFull` comes with the state, not from the running count, so the pulsing starts only
  // with a read that says so.
  const { storageLimit = 0, isStorageFull } = state
  const stored = inStorage(state, readAt, useNow(1000))
  // May not be capped here, so the bar limits its own width: 120 would be written as 120% but
  // drawn as 100%.
  const percent = percentFull(stored, storageLimit)
  const claim = usePlanetWrite({
    name: 'claim',
    send: claimStorage,
    // Compares the stored amounts of two states, not the running count, which changes by itself
    // each second.
    hasHappened: (before, now) => now.currentStorage < before.currentStorage,
    failure: 'Error al retirar monedas',
    // Without an answer there is no amount to name, so the text says only that the Coins are in
    // the balance.
    onSuccess: (answer) =>
      window.alert(
        answer
          ? `¡Éxito! Has retirado ${formatAmount(answer.amount)} DC`
          : '¡Éxito! Tus DC ya están en tu balance',
      ),
  })
  return (
    <div className="flex min-w-0 items-center gap-3">
      <div className={cx('grid min-w-0 grow gap-1.5', isStorageFull && 'animate-pulse text-coin')}>
        <div className="flex flex-wrap justify-between gap-x-2 font-semibold">
          <span>ALMACÉN ({percent}%)</span>
          <span className="text-soft">
            {formatDecimals(stored, 1)}/{formatCount(storageLimit)}
          </span>
        </div>
        <div className="h-2 overflow-hidden rounded-full bg-line">
          <div
            className="h-full rounded-full bg-linear-to-r from-[#f2a73a] to-[#ffe08a]"
            style={{ width: `${Math.min(percent, 100)}%` }}
          />
        </div>
      </div>
      <button
        type="button"
        disabled={claim.isRunning}
        aria-busy={claim.isRunning}
        onClick={() => void claim.run()}
        className="min-h-12 shrink-0 rounded-full bg-linear-to-b from-[#ffd977] to-[#f0a52b] px-5 font-extrabold text-[#2a1702] disabled:opacity-50"
      >
        RETIRAR
      </button>
    </div>
  )
}
