import type { Spot } from '@/games/arena/matchRecords'
import type { Battle, Fighter, Hands } from './battle.ts'
import { strengthOf } from './characters.ts'
import { canSee, distance, nextCellTo, unit } from './field.ts'

/** They look around this seldom, and aim at where somebody was then. */
const LOOK_SECONDS = 0.45
/** Slower than anybody who holds a stick. */
const PACE = 0.75
const NEAR = 0.15

interface Mind {
  looks: number
  /** Where it goes next; none while it fights. */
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
  // They hesitate, or a newcomer would lose.
  return { looks, aiming, shooting: looks % 5 === 4 }
}

/** What the bots of one match have in mind. */
export class Bots {
  private readonly minds = new Map<string, Mind>()

  /** Writes into `inputs` what each bot wants in this step. */
  decide(battle: Battle, inputs: Map<string, Hands>): void {
    for (const [place, bot] of battle.fighters.filter(({ isBot }) => isBot).entries()) {
      // One after the other, not all in the same step.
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
