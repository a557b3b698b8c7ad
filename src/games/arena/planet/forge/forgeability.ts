import { toNumber } from '@/core/numbers'
import type { PlanetInventoryRow, PlanetState } from '@/games/arena/planetRecords'
import type { ForgeRecipe } from '@/games/arena/planetRules'

/** An item of the inventory, with the sum of all its rows. */
export type HeldItem = PlanetInventoryRow

/** The inventory with one entry for each item, in the order of their first rows. */
export function heldItems(inventory: readonly PlanetInventoryRow[] = []): HeldItem[] {
  const held = new Map<string, HeldItem>()
  for (const row of inventory) {
    const known = held.get(row.item_key)
    held.set(row.item_key, { ...(known ?? row), quantity: (known?.quantity ?? 0) + row.quantity })
  }
  return [...held.values()]
}

export const countHeld = ({ inventory }: PlanetState, itemKey: string): number =>
  heldItems(inventory).find(({ item_key }) => item_key === itemKey)?.quantity ?? 0

/** Whether the units have left the inventory, by a sale or as a gift. */
export const haveLeft = (
  before: PlanetState,
  now: PlanetState,
  { item_key, quantity }: Pick<HeldItem, 'item_key' | 'quantity'>,
): boolean => countHeld(before, item_key) - countHeld(now, item_key) >= quantity

export interface Need {
  key: string
  amount: number
  isMet: boolean
}

export type BlueprintState = 'learned' | 'available' | 'missing'

/** What it takes to make this many of a recipe, and whether the planet has it. */
export function forgeability(state: PlanetState, recipe: ForgeRecipe, quantity: number) {
  const { blueprint, category, commandLevel, currency, id } = recipe
  const command = state.buildings?.find(({ type }) => type === 'command_center')?.level ?? 0
  const needs = Object.entries(recipe.ingredients).map(([key, each]): Need => {
    const amount = each * quantity
    return { key, amount, isMet: countHeld(state, key) >= amount }
  })
  const price = recipe.price * quantity
  const balance = currency === 'fuegos' ? state.firesBalance : state.walletBalance
  const isPriceMet = toNumber(balance) >= price

  let plan: BlueprintState | undefined
  if (blueprint) {
    const isFleet = category === 'fleet'
    const isLearned = isFleet && state.planet.blueprints_unlocked?.includes(id)
    const isHeld = countHeld(state, blueprint) >= (isFleet ? 1 : quantity)
    plan = isLearned ? 'learned' : isHeld ? 'available' : 'missing'
  }
  const isLevelMet = command >= commandLevel
  const isForgeable =
    isLevelMet && isPriceMet && plan !== 'missing' && needs.every(({ isMet }) => isMet)
  return { needs, price, isPriceMet, plan, isLevelMet, isForgeable }
}
