/*
 * Shows lives, money and Fires above the board, with the buttons to pause and to buy money for the
 * game. Lives and money come from the `hud` of the running game, while Fires come from the
 * player's balance.
 */
import { formatCount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import type { DefenderHud } from './useDefence'
import { MONEY_PRICE, useMoneyInjection } from './useMoneyInjection'

/**
 * A short label above its number, which goes through `formatCount`.
 */
const Figure = ({ label, value }: { label: string; value: number }) => (
  <p className="min-w-0">
    <span className="block text-note whitespace-nowrap text-soft">{label}</span>
    <b className="text-[1.375rem] leading-tight font-extrabold">{formatCount(value)}</b>
  </p>
)

/** The game's figures, and its button to pause. */
export function GameHeader({
  hud,
  isPaused,
  onPause,
}: {
  hud: DefenderHud
  /**
   * Chooses between the labels for pausing and resuming, and blocks buying while the game rests.
   */
  isPaused: boolean
  /**
   * One button serves both ways, so the parent has to toggle. It is disabled once the game is
   * lost.
   */
  onPause: () => void
}) {
  // Can hold a fraction, so it is rounded down for display: 4.9 shows as 4, not as a Fire the
  // player doesn't have yet.
  const { fires } = useBalance()
  const injection = useMoneyInjection()
  return (
    <header className="grid gap-2">
      <div className="flex items-center justify-between gap-3">
        <div>
          <h1 className="text-section">TarvoQOR Revavuzu</h1>
          <p className="text-note text-soft sideways:hidden">
            Protege el servidor central de las amenazas
          </p>
        </div>
        <IconButton
          label={isPaused ? 'Reanudar' : 'Pausar'}
          icon={<span aria-hidden>{isPaused ? '▶️' : '⏸️'}</span>}
          disabled={hud.gameOver}
          onClick={onPause}
        />
      </div>
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2">
        <Figure label="❤️ Vida:" value={hud.baseHealth} />
        <Figure label="💰 DC:" value={hud.money} />
        <Figure label="🔥 Fuegos:" value={Math.floor(fires)} />
        <div className="grid justify-items-center">
          <Button
            look="quiet"
            size="small"
            className="border-coin/50! text-coin!"
            isBusy={injection.isRunning}
            disabled={isPaused || hud.gameOver}
            onClick={injection.buy}
          >
            💰 +100 DC
          </Button>
          <span className="text-[0.6875rem] text-soft">por {MONEY_PRICE} Coins</span>
        </div>
      </div>
    </header>
  )
}
