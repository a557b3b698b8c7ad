/*
 * Draws the wheel as a button, with a line below it that says what the player can do. The angle
 * comes from the caller, and the line follows from the two flags, with a running spin before the
 * question of bets.
 */
import { cx } from '@/ui/cx'
import { WheelIcon } from './marks'

/** The wheel. A narrow screen shows only its upper part, with the pointer. */
export function RouletteWheel({
  angle,
  isSpinning,
  hasBets,
  onSpin,
}: {
  /**
   * Degrees, passed on without wrapping at 360: 730 comes to rest where 10 does.
   */
  angle: number
  isSpinning: boolean
  hasBets: boolean
  /**
   * Without bets the button has no handler. During a spin a press still calls this, as
   * `isSpinning` changes only what is shown and announced.
   */
  onSpin: () => void
}) {
  return (
    <div className="relative grid grid-cols-1 justify-items-center gap-3 max-xl:h-28 max-xl:overflow-clip">
      <button
        type="button"
        aria-label="Girar la rueda"
        aria-busy={isSpinning}
        aria-disabled={isSpinning || !hasBets}
        className="roulette-wheel peer w-full max-w-80 max-xl:mt-1"
        onClick={hasBets ? onSpin : undefined}
      >
        <span style={{ rotate: `${angle}deg` }}>
          <WheelIcon className="aspect-square w-full" />
        </span>
      </button>
      <p
        role="status"
        className={cx(
          'pointer-events-none rounded-full bg-veil/85 px-3 py-1 text-note font-semibold max-xl:absolute max-xl:bottom-1.5 sideways:px-1.5 sideways:text-[0.625rem] sideways:whitespace-nowrap',
          isSpinning && 'animate-pulse text-coin',
        )}
      >
        {isSpinning
          ? '¡Girando...!'
          : hasBets
            ? '✨ Click en la rueda para girar'
            : 'Selecciona números para apostar'}
      </p>
      <p className="invisible text-note font-semibold text-good peer-aria-[disabled=false]:peer-hover:visible max-xl:hidden">
        ¡Click para girar!
      </p>
    </div>
  )
}
