import type { Spot } from '@/games/arena/matchRecords'
import type { Battle, Fighter, Hands } from './battle.ts'
import { strengthOf } from './characters.ts'
import { canSee, distance, nextCellTo, unit } from './field.ts'

/** Bots look around only this often, and aim at the place where a rival was then. */
const LOOK_SECONDS = 0.45
/** Bots are slower than any player. */
const PACE = 0.75
const NEAR = 0.15

interface Mind {
  looks: number
  /** The place where the bot goes next; undefined while it fights. */
  next?: Spot
  aiming: Spot
  shooting: boolean
}

function look(battle: Battle, bot: Fighter, looks: number): Mind {
  const [rival] = battle.fighters
    .filter(({ team, alive }) => alive && team !== bot.team)
    .toSorted((a, b) => distance(bot, a) - distance(bot, b))
  if (!rival) return { looks, aiming: bot.facing, shooting: false }
  const aiming = { x: rival.x - bot.x, y: rival.y - bot.y }
  const reach = strengthOf(bot.character_id).reach * 0.8
  const isInReach = distance(bot, rival) <= reach && canSee(bot, rival)
  if (!isInReach) return { looks, aiming, shooting: false, next: nextCellTo(rival, bot) }
  // Bots shoot only now and then, so that beginners can win.
  return { looks, aiming, shooting: looks % 5 === 4 }
}

/** The plans of all bots in a match. */
export class Bots {
  private readonly minds = new Map<string, Mind>()

  /** Writes each bot's controls for this step into `inputs`. */
  decide(battle: Battle, inputs: Map<string, Hands>): void {
    for (const [place, bot] of battle.fighters.filter(({ isBot }) => isBot).entries()) {
      // Bots look around one after the other, not all in the same step.
      const looks = Math.floor(battle.time / LOOK_SECONDS + place / 10)
      let mind = this.minds.get(bot.id)
      const hasArrived = mind?.next && distance(bot, mind.next) < NEAR
      if (mind?.looks !== looks || hasArrived) mind = look(battle, bot, looks)
      this.minds.set(bot.id, mind)
      const { next, aiming, shooting } = mind
      const way = next && unit(next.x - bot.x, next.y - bot.y)
      const [dx, dy] = way ? [way.x * PACE, way.y * PACE] : [0, 0]
      inputs.set(bot.id, { dx, dy, aiming, shooting, dash: false })
    }
  }
}
