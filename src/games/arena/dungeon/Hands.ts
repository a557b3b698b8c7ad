import type { Held } from '../play/Held'
import { directionOf, type Point } from '../play/points'
import { Stick } from '../play/TouchPad'
import type { DungeonRunner } from './DungeonRunner'

/** In px, like all lengths here. A shorter pull counts as none. */
const REST = { move: 10, attack: 8, pointer: 6 }
/** A pull of this length throws a bomb as far as possible. */
const FARTHEST = { stick: 80, pointer: 220 }
/** The strength of a throw in the direction in which the player looks. */
const UNAIMED_THROW = 0.85
/** After this long without a move, the mouse no longer aims for the keyboard. */
const POINTER_AIMS_MS = 1500
/** The name of the left mouse button in `held`. */
export const MOUSE = 'mouse'

const lengthOf = ({ x, y }: Point) => Math.hypot(x, y)

/** What the player does with thumbs, mouse and keys. It is read in each frame. */
export class Hands {
  readonly moving = new Stick()
  readonly attacking = new Stick()
  /** From the middle of the canvas; null while the mouse is outside. */
  private pointer: Point | null = null
  private pointerRests = Infinity
  private asksForBomb = false
  private heldQ = false
  private wasPulling = false

  constructor(readonly held: Held) {}

  point(at: Point | null): void {
    this.pointer = at
    this.pointerRests = at ? 0 : Infinity
  }

  askForBomb(): void {
    this.asksForBomb = true
  }

  /** Turns the player and throws bombs. Returns how the player attacks. */
  act(run: DungeonRunner, ms: number): { shooting: boolean; isAimed: boolean } {
    const { held, pointer } = this
    const { player } = run
    this.pointerRests += ms
    const pull = this.moving.isHeld ? directionOf(this.moving, REST.move) : null
    this.walkByStick(pull)

    const aim = this.attacking.isHeld ? directionOf(this.attacking, REST.attack) : null
    const doesPoint = held.has(MOUSE) || this.pointerRests < POINTER_AIMS_MS
    const pointed = doesPoint && pointer ? directionOf(pointer, REST.pointer) : null
    const { dx, dy } = held.direction()
    player.facing = aim ?? pointed ?? pull ?? directionOf({ x: dx, y: dy }) ?? player.facing

    const reach = Math.min(1, lengthOf(this.moving) / FARTHEST.stick)
    player.bombPreviewTarget = pull && run.getClampedBombTarget(pull, reach)
    this.throwBombs(run)
    return { shooting: held.has(' ') || held.has(MOUSE), isAimed: Boolean(aim ?? pointed) }
  }

  /** The stick presses the same keys as a hand on the keyboard. */
  private walkByStick(pull: Point | null): void {
    if (!pull && !this.wasPulling) return
    this.wasPulling = pull !== null
    const { x, y } = pull ?? { x: 0, y: 0 }
    const keys: [string, boolean][] = [
      ['a', x < -0.25],
      ['d', x > 0.25],
      ['w', y < -0.25],
      ['s', y > 0.25],
    ]
    for (const [key, isHeld] of keys) {
      if (isHeld === this.held.has(key)) continue
      if (isHeld) this.held.press(key)
      else this.held.release(key)
    }
  }

  private throwBombs(run: DungeonRunner): void {
    const { player } = run
    const ahead = () => run.getClampedBombTarget(player.facing, UNAIMED_THROW)
    if (this.asksForBomb) {
      this.asksForBomb = false
      run.launchBomb(player.bombPreviewTarget ?? ahead())
      player.bombPreviewTarget = null
    }
    const isQ = this.held.has('q')
    if (isQ && !this.heldQ) {
      const direction = this.pointer && directionOf(this.pointer, REST.pointer)
      const byPointer =
        direction &&
        run.getClampedBombTarget(direction, Math.min(1, lengthOf(this.pointer!) / FARTHEST.pointer))
      const byStick = this.pointer ? null : player.bombPreviewTarget
      run.launchBomb(byPointer ?? byStick ?? ahead())
    }
    this.heldQ = isQ
  }
}
