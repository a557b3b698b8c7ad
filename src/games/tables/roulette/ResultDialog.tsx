/*
 * Tells the player how a spin ended: the number, its colour and what it meant for the bets. All
 * parts are rendered at once, and only their CSS delays bring them in one after another. `Outcome`
 * chooses between no bets, no winning bet and a win.
 */
import { Trophy } from 'lucide-react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { formatStake, type StakeCurrency } from '@/games/rooms/wager'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions, DialogPoint } from '@/ui/overlays/Dialog'
import type { RouletteSpinResult } from '../rouletteRecords'

/**
 * Black is not listed, because the dialog falls back to it for a colour that is missing here.
 */
const COLOR_LINES: Record<string, string> = { red: '🔴 Rojo', green: '🟢 Verde' }

interface Settled {
  result: RouletteSpinResult
  currency: StakeCurrency
}

/**
 * Sets only when an animation starts; the animation itself has to come from the stylesheet. The
 * delays below rise from 1.5 to 2.3 seconds, which keeps the order of the parts.
 */
const revealedAt = (seconds: number) => ({ animationDelay: `${seconds}s` })

/** Shows the result step by step, while the wheel behind it comes to rest. */
export function ResultDialog({ result, currency, ...control }: DialogControl & Settled) {
  const { number, color } = result.spin
  return (
    <Dialog {...control} title="Resultado">
      <div className="roulette-result">
        <DialogPoint className="grid place-items-center gap-3 text-center sideways:grid-cols-2 sideways:gap-y-0">
          <p
            data-pocket={color}
            className="row-span-2 grid size-28 place-items-center rounded-full border-4 border-dashed border-coin text-figure"
          >
            <span style={revealedAt(1.5)}>{number}</span>
          </p>
          <p style={revealedAt(1.8)} className="text-section">
            {COLOR_LINES[color] ?? '⚫ Negro'}
          </p>
          <div style={revealedAt(2)}>
            <Outcome {...{ result, currency }} />
          </div>
        </DialogPoint>
        <DialogActions>
          <Button style={revealedAt(2.3)} onClick={control.onClose}>
            Continuar Jugando
          </Button>
        </DialogActions>
      </div>
    </Dialog>
  )
}

function Outcome({ result: { bets, totalPayout }, currency }: Settled) {
  // Has to come first: `some` is false for an empty list, which would otherwise read as bad luck.
  if (bets.length === 0) return <p className="text-soft">No tenías apuestas activas</p>
  if (!bets.some(({ won }) => won)) {
    return (
      <>
        <p className="text-title">Sin suerte esta vez</p>
        <p className="text-soft">¡Inténtalo de nuevo!</p>
      </>
    )
  }
  // One winning bet is enough to get here. The payout is shown as the result gives it, without
  // subtracting the stakes.
  return (
    <>
      <p className="flex items-center justify-center gap-2 text-title text-coin">
        <Trophy /> ¡GANASTE! <Trophy />
      </p>
      <p className="text-figure text-good">+{formatStake(totalPayout, currency)}</p>
    </>
  )
}
