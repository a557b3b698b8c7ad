/*
 * Draws the figures that lie over a running match: the score at the top and, in the wide version,
 * both lists of fighters with the key hints. It all comes from one HudFigures object, worked out
 * elsewhere, and nothing here keeps state. The layers ignore the pointer, so the mouse still
 * reaches what is under them.
 */
import { cx } from '@/ui/cx'
import type { HudFigures, ShownFighter } from './hudFigures'
import { TEAM_COLOURS } from './palette'

const SIDE = 'flex items-center gap-2 px-4 font-bold'

/**
 * The 66 added to a team colour is its alpha in hex, 102 of 255 or 40%. This works only while the
 * colours are six-digit hex strings; a named colour or rgb() would make the background invalid.
 */
export const Score = ({ figures: { blue, red, size } }: { figures: HudFigures }) => (
  <div className="pointer-events-none absolute top-[calc(0.75rem+env(safe-area-inset-top))] left-1/2 flex origin-top -translate-x-1/2 overflow-hidden rounded-full border border-white/15 bg-veil/90 whitespace-nowrap text-white max-md:scale-70 sideways:scale-70">
    <p className={SIDE} style={{ background: `${TEAM_COLOURS[1]}66` }}>
      Azul <span className="text-title">{blue}</span>
    </p>
    <p className="px-4 py-1.5 text-center">
      <b className="block">Dizurede Zezad</b>
      <span className="text-note text-soft">{size}</span>
    </p>
    <p className={SIDE} style={{ background: `${TEAM_COLOURS[2]}66` }}>
      <span className="text-title">{red}</span> Rojo
    </p>
  </div>
)

/**
 * Health is used as a percentage as it stands: 35 fills 35% of the bar, and anything above 100 is
 * cut off by the bar's hidden overflow. A dead fighter keeps the place in the list and gets a
 * skull, so the rows below don't jump.
 */
function Fighters({
  fighters,
  colour,
  className,
}: {
  fighters: ShownFighter[]
  colour: string
  className: string
}) {
  return (
    <ul className={cx('pointer-events-none absolute grid w-36 gap-1.5', className)}>
      {fighters.map(({ id, label, health, isAlive, isOwn }) => (
        <li
          key={id}
          className={cx(
            'rounded-field border bg-veil/70 px-2.5 py-1.5 text-note font-semibold text-white',
            isOwn ? 'border-white/60' : 'border-white/10',
          )}
        >
          {label} {!isAlive && '💀'}
          <span className="mt-1 block h-1.5 overflow-hidden rounded-full bg-white/15">
            <span
              className="block h-full transition-[width] duration-200"
              style={{ width: `${health}%`, background: colour }}
            />
          </span>
        </li>
      ))}
    </ul>
  )
}

/**
 * Shared by both key caps. The SHIFT one adds a border colour to it during a dash.
 */
const KEY = 'rounded-md border border-white/30 bg-white/10 px-2 py-0.5 text-note font-bold'

/** The fighters' figures, which only a large screen shows besides the score. */
export function WideHud({ figures }: { figures: HudFigures }) {
  // isInMatch hides just the two key caps, while the line of help under them stays. isDashing
  // turns the SHIFT cap and its label to the warning colour.
  const { mates, rivals, isInMatch, isDashing } = figures
  return (
    <>
      <Fighters fighters={mates} colour={TEAM_COLOURS[1]} className="top-24 left-4" />
      <Fighters fighters={rivals} colour={TEAM_COLOURS[2]} className="top-24 right-4" />
      <div className="pointer-events-none absolute bottom-4 left-1/2 grid -translate-x-1/2 justify-items-center gap-2 text-white">
        {isInMatch && (
          <div className="flex gap-6 rounded-card border border-white/15 bg-veil/80 px-5 py-2 text-center text-note">
            <p>
              <kbd className={KEY}>SPACE</kbd>
              <span className="mt-1 block">Atacar</span>
            </p>
            <p className={cx(isDashing && 'text-bad')}>
              <kbd className={cx(KEY, isDashing && 'border-bad')}>SHIFT</kbd>
              <span className="mt-1 block">Dash</span>
            </p>
          </div>
        )}
        <p className="text-note text-white/70">
          WASD mover | SPACE atacar (multi-shot) | SHIFT dash
        </p>
      </div>
    </>
  )
}
