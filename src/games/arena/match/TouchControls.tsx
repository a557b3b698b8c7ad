/*
 * Lays the touch pads over the field: a stick on the left, and bomb, dash and shoot on the right.
 * The stick and the two held buttons write into objects shared with Field, which reads them on
 * each frame, so a moving thumb needs no render of this component to reach the game. The bomb is a
 * single act and goes through a callback instead.
 */
import type { Held } from '../play/Held'
import { type Stick, TouchPad } from '../play/TouchPad'
import { PALETTE, TEAM_COLOURS } from './palette'
import { STICK_REACH } from './playerInput'

/**
 * Each button adds its own size and its top or bottom. The group class lets the Face inside react
 * when its pad is marked as held.
 */
const BUTTON =
  'group absolute right-[calc(1.5rem+env(safe-area-inset-right))] rounded-full font-extrabold text-white'

/**
 * The 99 is an alpha in hex, 153 of 255 or 60%, so the colour must be a six-digit hex string. The
 * border keeps the full colour.
 */
const Face = ({ colour, children }: { colour: string; children: string }) => (
  <span
    className="grid size-full place-items-center rounded-full border-2 group-data-held:brightness-150"
    style={{ background: `${colour}99`, borderColor: colour }}
  >
    {children}
  </span>
)

/** One thumb moves and aims, the other one attacks. */
export function TouchControls({
  held,
  stick,
  onBomb,
}: {
  /**
   * Shared with Field's mouse handling, which enters "mouse" where these pads enter "dash" and
   * "shoot".
   */
  held: Held
  /**
   * Must be the very object that Field reads for its input. Another one would take the thumb's
   * pull without moving the fighter.
   */
  stick: Stick
  onBomb: () => void
}) {
  // The buttons on the right stack within 15rem: the bomb takes 0 to 4, dash 4.5 to 8.5 and shoot
  // 9.5 to 15, so making one larger needs a new offset for its neighbour. Their column has no
  // width, as each button is placed from the right edge.
  return (
    <>
      <TouchPad
        label="Mover"
        stick={stick}
        origin="thumb"
        reach={STICK_REACH}
        isForThumbs
        // Much larger than its ring, which the thumb needn't hit.
        className="group absolute bottom-0 left-0 h-3/4 w-1/2 cursor-[inherit]"
      >
        <span className="absolute bottom-[calc(1rem+env(safe-area-inset-bottom))] left-[calc(1.25rem+env(safe-area-inset-left))] grid size-36 place-items-center rounded-full border-2 border-white/25 bg-white/5">
          <span
            className="size-16 rounded-full opacity-50 group-data-held:opacity-100"
            style={{
              background: TEAM_COLOURS[1],
              // Moves the knob by up to half the ring for the longest pull.
              translate: 'calc(var(--pull-x, 0px) * 1.2) calc(var(--pull-y, 0px) * 1.2)',
            }}
          />
        </span>
      </TouchPad>
      <span className="absolute right-0 bottom-[calc(1rem+env(safe-area-inset-bottom))] h-60 w-0">
        <TouchPad label="Bomba" onPress={onBomb} className={`${BUTTON} top-0 size-16 text-title`}>
          <Face colour={PALETTE.bomb}>B</Face>
        </TouchPad>
        <TouchPad
          label="Dash"
          held={held}
          name="dash"
          className={`${BUTTON} top-18 size-16 text-title`}
        >
          <Face colour={TEAM_COLOURS[1]}>⚡</Face>
        </TouchPad>
        <TouchPad
          label="Disparar"
          held={held}
          name="shoot"
          className={`${BUTTON} bottom-0 size-22 text-figure`}
        >
          <Face colour={TEAM_COLOURS[2]}>🔫</Face>
        </TouchPad>
      </span>
    </>
  )
}
