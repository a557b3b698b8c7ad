/**
 * Gives a random whole number from 0 to `below` - 1. Rules take it as an argument, so that tests
 * can give their own.
 */
export type Chance = (below: number) => number

export const pick = <Item>(items: readonly Item[], chance: Chance): Item =>
  items[chance(items.length)]!

export function shuffled<Item>(items: readonly Item[], chance: Chance): Item[] {
  const left = [...items]
  return items.map(() => left.splice(chance(left.length), 1)[0]!)
}

/** Random numbers that are the same on every run, so that a game that went wrong can be repeated. */
export function seededChance(seed: number): Chance {
  let state = seed
  return (below) => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
}
