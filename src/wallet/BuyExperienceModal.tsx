/*
 * Sells experience points in two steps: the first button only asks for confirmation, and the
 * second starts the purchase with the chosen number of points. That number is the one source for
 * the totals, the shortage warning and the confirmation text, all worked out anew on each render.
 * Once the purchase reports back, the dialog stays busy for half a second, then closes and returns
 * to its first state. A purchase still without an answer blocks both steps.
 */
import { useState } from 'react'
import { countOf, formatCount, wordFor } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useFreshUser } from '@/core/session/useFreshUser'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { Figures } from '@/ui/Figures'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { useTimeout } from '@/ui/useTimeout'
import { usePurchase } from './experience/usePurchase'

/**
 * The totals, the shortage check and the price line all read these two constants. `purchase.run`
 * is given the points alone, not the amounts.
 */
const COINS_PER_POINT = 50
const FIRES_PER_POINT = 1

/** Turns Coins and Fires into experience points, at a fixed price. */
export function BuyExperienceModal({ isOpen, onClose }: DialogControl) {
  const [points, setPoints] = useState(1)
  const [isConfirming, setIsConfirming] = useState(false)
  // Bridges the time between the purchase's callback and the closing of the dialog: `isBusy` stays
  // true, so the field and the confirming buttons can't be used again in that half second.
  const [isBought, setIsBought] = useState(false)
  const purchase = usePurchase(() => setIsBought(true))
  const isBusy = purchase.isRunning || isBought
  // While a purchase is open, both "Comprar XP" and "Confirmar" are disabled, so that a second one
  // can't be started on top of it. Closing the dialog remains possible, and `startAnew` leaves
  // this state alone.
  const isUnanswered = purchase.open !== undefined

  /** Each opening starts empty: a purchase that was dropped must not be one press away. */
  const startAnew = () => {
    setPoints(1)
    setIsConfirming(false)
    // Also sets the delay of `useTimeout` back to null. If it stayed at 500, the effect there
    // would see no change after the next purchase, and the dialog wouldn't close by itself.
    setIsBought(false)
  }
  // The dialog stays for the first confetti.
  useTimeout(isBought ? 500 : null, () => {
    onClose()
    startAnew()
  })

  // Used for display alone: the current XP and the new total. It has no part in whether the
  // purchase is allowed.
  const experience = toNumber(useFreshUser(isOpen)?.experience)
  const balance = useBalance()
  const coins = COINS_PER_POINT * points
  const fires = FIRES_PER_POINT * points
  // Above zero means that something is missing. For 3 points the price is 150 coins and 3 fires;
  // with 120 coins and 10 fires this gives 30 and -7, so only the coins are marked and named in
  // the warning.
  const missingCoins = coins - balance.coins
  const missingFires = fires - balance.fires
  const isShort = missingCoins > 0 || missingFires > 0

  // "Cancelar" closes the dialog in the first step, but only goes back to the first step while
  // confirming. The field stays editable during confirmation, and the text and `purchase.run`
  // follow it, since both read `points`. The message about an unanswered purchase takes its number
  // from `OpenOutcome` instead, because `points` may have changed or been reset to 1 since.
  return (
    <Dialog
      isOpen={isOpen}
      title="Comprar Experiencia"
      onClose={onClose}
      onClosed={startAnew}
      ignoresBackdrop
      isBusy={isBusy}
    >
      <div className="grid gap-4">
        <CurrentBalance {...balance} experience={experience} />
        <Price />
        <NumberField
          label="¿Cuántos puntos de experiencia deseas comprar?"
          min={1}
          value={points}
          onChange={setPoints}
          disabled={isBusy}
        />
        <section aria-label="Total a Pagar" className="grid gap-1.5">
          <h3 className="text-note font-medium text-soft">Total a Pagar</h3>
          <Figures
            figures={[
              { label: 'XP a recibir:', value: `+${formatCount(points)}` },
              { label: 'Coins:', value: `-${formatCount(coins)}`, isBad: missingCoins > 0 },
              { label: 'Fires:', value: `-${formatCount(fires)}`, isBad: missingFires > 0 },
              { label: 'Nueva XP Total:', value: formatCount(experience + points), isTotal: true },
            ]}
          />
        </section>
        {isShort && (
          <Notice tone="warning">
            {missingCoins > 0 && (
              <p>
                Te {wordFor(missingCoins, 'falta', 'faltan')} {countOf(missingCoins, 'coin')}
              </p>
            )}
            {missingFires > 0 && (
              <p>
                Te {wordFor(missingFires, 'falta', 'faltan')} {countOf(missingFires, 'fire')}
              </p>
            )}
          </Notice>
        )}
        <DialogActions>
          <div className="min-w-full px-0! empty:hidden">
            <OpenOutcome of={purchase}>
              {(bought) =>
                `No recibimos respuesta a tu compra de ${formatCount(bought)} XP. Lo comprobamos en cuanto vuelva la conexión.`
              }
            </OpenOutcome>
          </div>
          {isConfirming ? (
            <>
              <div className="min-w-full text-center">
                <h3 className="text-section">¿Confirmar compra?</h3>
                <p className="text-soft">
                  Gastarás {countOf(coins, 'coin')} y {countOf(fires, 'fire')} para obtener{' '}
                  {formatCount(points)} XP
                </p>
              </div>
              <Button look="quiet" disabled={isBusy} onClick={() => setIsConfirming(false)}>
                Cancelar
              </Button>
              <Button isBusy={isBusy} disabled={isUnanswered} onClick={() => purchase.run(points)}>
                {isBusy ? 'Comprando...' : 'Confirmar'}
              </Button>
            </>
          ) : (
            <>
              <Button look="quiet" onClick={onClose}>
                Cancelar
              </Button>
              <Button disabled={isShort || isUnanswered} onClick={() => setIsConfirming(true)}>
                Comprar XP
              </Button>
            </>
          )}
        </DialogActions>
      </div>
    </Dialog>
  )
}

/**
 * Shows the name both as heading and as the section's label, so the two can't differ.
 */
function CurrentBalance(has: Record<'experience' | 'coins' | 'fires', number>) {
  const name = useBalanceName('Balance Actual')
  const balances = [
    { label: 'XP', sign: '⭐', value: has.experience },
    { label: 'Coins', sign: '🪙', value: has.coins },
    { label: 'Fires', sign: '🔥', value: has.fires },
  ]
  // The label comes first in the markup, as a `dl` needs, and `flex-col-reverse` puts the number
  // above it. The emoji is hidden from screen readers, which get the label anyway.
  return (
    <section aria-label={name} className="grid gap-1.5">
      <h3 className="text-note font-medium text-soft">{name}</h3>
      <dl className="flex divide-x divide-line rounded-field border border-line bg-raised py-3 text-center *:flex-1">
        {balances.map(({ label, sign, value }) => (
          <div key={label} className="flex flex-col-reverse px-2">
            <dt className="text-note text-soft">{label}</dt>
            <dd className="text-section">
              {formatCount(value)} <span aria-hidden>{sign}</span>
            </dd>
          </div>
        ))}
      </dl>
    </section>
  )
}

/**
 * Built from the same constants as the total, so a changed price shows in both places.
 */
const Price = () => (
  <section aria-label="Costo por Punto de Experiencia" className="grid gap-1.5">
    <h3 className="text-note font-medium text-soft">Costo por Punto de Experiencia</h3>
    <p className="flex items-center justify-center gap-3 text-section">
      <span>{COINS_PER_POINT} 🪙</span>
      <span className="text-faint">+</span>
      <span>{FIRES_PER_POINT} 🔥</span>
      <span className="text-faint">=</span>
      <span>1 XP</span>
    </p>
  </section>
)
