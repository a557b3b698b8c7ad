import { distance, type Enemy, type Tower } from './entities'

/** The enemy with the lowest value; of several, the one that came first. */
const lowest = (enemies: Enemy[], by: (enemy: Enemy) => number) =>
  enemies.reduce<Enemy | undefined>(
    (best, enemy) => (best && by(best) <= by(enemy) ? best : enemy),
    undefined,
  )

/**
 * The enemies that a tower shoots at. `aimedAt` holds the targets that other normal towers have
 * chosen in this frame, so that they spread their shots.
 */
export function targetsOf(tower: Tower, enemies: Enemy[], aimedAt: Set<number>): Enemy[] {
  const near = enemies.filter((enemy) => distance(tower, enemy) <= tower.range)
  if (near.length === 0) return near
  switch (tower.type) {
    case 'normal': {
      const free = near.filter(({ id }) => !aimedAt.has(id))
      const target = lowest(free.length > 0 ? free : near, ({ hp }) => hp)!
      aimedAt.add(target.id)
      return [target]
    }
    case 'slow': {
      const isSlowed = ({ effects }: Enemy) => Number(effects.slowTimer > 0)
      return near
        .toSorted((a, b) => isSlowed(a) - isSlowed(b) || b.baseSpeed - a.baseSpeed)
        .slice(0, tower.maxTargets)
    }
    default:
      return [lowest(near.toReversed(), (enemy) => distance(tower, enemy))!]
  }
}
