/*
 * Carries out what owners do with their own base, from placing buildings to forging items. An
 * action looks up the planet, checks the request, takes any payment and only then changes the
 * planet. Since refuse throws, a failed check ends the action with nothing changed. Actions that
 * alter the base first call keepStored with the current time, so that Coins made so far are
 * settled under the old conditions.
 */
import { sameId, type WireId } from '@/core/wire'
import type { BuildingType } from '@/games/arena/planetRecords'
import {
  MAINTENANCE_FIRES,
  MAX_RESEARCH_LEVEL,
  PlanetBuildCatalogue,
  PlanetForgeRecipes,
  PlanetResearchList,
  researchPrice,
  upgradePrice,
} from '@/games/arena/planetRules'
import { cents, move } from '../../../server/money.ts'
import { refuse } from '../../../server/refusal.ts'
import type { StoredUser, World } from '../../../server/world.ts'
import { isWholeBetween } from '../../checks.ts'
import { checkedQuantity, coinOf, countHeld, give, takeItems } from '../goods.ts'
import {
  biomeOf,
  efficiencyOf,
  isKit,
  keepStored,
  newBuilding,
  planetOf,
  researchLevel,
  SLOTS,
  type StoredPlanet,
  storedIn,
} from './planets.ts'

// The actions of a base's owner. Each refuses before anything is paid.

function freeSlot(planet: StoredPlanet, slot: unknown): number {
  // Slots count from 1. The value comes straight from the request, so it has to prove a whole
  // number in range before it is compared with the taken slots.
  if (!isWholeBetween(slot, 1, SLOTS)) return refuse(400, 'Slot no válido')
  const isTaken = planet.buildings.some(({ placed_at_slot }) => placed_at_slot === slot)
  return isTaken ? refuse(409, 'Ese slot ya está ocupado') : slot
}

/** Refuses a second radar: every base has one, and another would do nothing. */
function checkNoSecondRadar({ buildings }: StoredPlanet, wanted: string): void {
  // Other types pass untouched, so callers can hand in whatever they are about to place or forge.
  // A damaged radar counts as well.
  if (wanted === 'radar' && buildings.some(({ type }) => type === 'radar')) {
    refuse(409, 'Ya tienes un radar: tócalo para mejorarlo')
  }
}

/**
 * Returns the stored building itself, not a copy, so callers change the planet by changing it.
 */
function buildingIn({ buildings }: StoredPlanet, id: WireId) {
  return buildings.find((one) => sameId(one.id, id)) ?? refuse(404, 'Edificio no encontrado')
}

/** The price of building, which research and barren ground reduce. */
const reduced = (planet: StoredPlanet, price: number) =>
  cents(
    price *
      (1 - researchLevel(planet, 'engineering') / 10) *
      (biomeOf(planet) === 'wasteland' ? 0.8 : 1),
  )

/**
 * Takes a positive price and books it as a negative movement of Coins.
 */
const pay = (world: World, user: StoredUser, price: number, what: string) =>
  move(world, user, 'coins', -price, 'td_planet', `Planeta: ${what}`)

export function build(world: World, user: StoredUser, type: BuildingType, slot: unknown): void {
  const planet = planetOf(world, user)
  // The type is whatever the request holds, whatever its declared type says, so it has to be found
  // in the catalogue.
  const entry = PlanetBuildCatalogue.find((one) => one.type === type)
  if (!entry) return refuse(400, 'Ese edificio no se construye')
  checkNoSecondRadar(planet, type)
  const free = freeSlot(planet, slot)
  // With engineering at level 2 on wasteland, a price of 100 becomes 100 × 0.8 × 0.8 = 64.
  pay(world, user, reduced(planet, entry.price), entry.label)
  // Must come before the push, or the new building would count for time in which it didn't stand
  // yet.
  keepStored(planet, world.clock.now())
  planet.buildings.push(newBuilding(type, free))
}

/**
 * Places a building that the user already holds as an item. It costs that item and no Coins.
 */
export function deploy(world: World, user: StoredUser, inventoryId: WireId, slot: unknown): void {
  const planet = planetOf(world, user)
  // The row must belong to the user too, or the id of somebody else's item would do.
  const kit = world.heldItems.find((row) => sameId(row.id, inventoryId) && row.user_id === user.id)
  if (!kit || !isKit(kit.item_key)) return refuse(404, 'No tienes ese edificio')
  checkNoSecondRadar(planet, kit.item_key)
  const free = freeSlot(planet, slot)
  takeItems(world, user, { [kit.item_key]: 1 })
  keepStored(planet, world.clock.now())
  planet.buildings.push(newBuilding(kit.item_key as BuildingType, free))
}

export function upgrade(world: World, user: StoredUser, id: WireId): void {
  const planet = planetOf(world, user)
  const building = buildingIn(planet, id)
  pay(world, user, reduced(planet, upgradePrice(building)), 'mejora')
  keepStored(planet, world.clock.now())
  const { level, placed_at_slot, type } = building
  // All that newBuilding sets is replaced by the values of the next level. The old id is put back
  // last, so the building can still be found by it.
  Object.assign(building, newBuilding(type, placed_at_slot, level + 1), { id: building.id })
}

/**
 * Repairing costs nothing and brings the building back to full hit points, however badly it is
 * damaged.
 */
export function repair(world: World, user: StoredUser, id: WireId): void {
  const planet = planetOf(world, user)
  const building = buildingIn(planet, id)
  keepStored(planet, world.clock.now())
  building.current_hp = building.max_hp
}

export function maintain(world: World, user: StoredUser): void {
  const planet = planetOf(world, user)
  // One reading of the clock serves the check, the settling and the new start, so no moment falls
  // between them.
  const now = world.clock.now()
  if (efficiencyOf(planet, now) === 1) refuse(409, 'Tu base no necesita mantenimiento')
  move(world, user, 'fires', -MAINTENANCE_FIRES, 'td_planet', 'Planeta: mantenimiento')
  // Has to happen while maintainedAt is still the old one. Otherwise the time spent at lower
  // efficiency would be settled as if the base had been maintained.
  keepStored(planet, now)
  planet.maintainedAt = now
}

/** Moves the Coins in the storage to the wallet. */
export function claimStorage(world: World, user: StoredUser): number {
  const planet = planetOf(world, user)
  const now = world.clock.now()
  // Rounds down to whole cents: 12.349 pays 12.34. Less than one cent counts as empty.
  const amount = Math.floor(storedIn(planet, now) * 100) / 100
  if (amount === 0) return refuse(409, 'El almacén está vacío')
  // The same amount leaves the storage and reaches the wallet, so the fraction that was rounded
  // off isn't paid out.
  keepStored(planet, now, amount)
  move(world, user, 'coins', amount, 'td_production', 'Planeta: producción')
  return amount
}

export function research(world: World, user: StoredUser, id: string): void {
  const planet = planetOf(world, user)
  const project = PlanetResearchList.find((one) => one.id === id)
  if (!project) return refuse(404, 'Proyecto no encontrado')
  const level = researchLevel(planet, project.key)
  if (level >= MAX_RESEARCH_LEVEL) refuse(409, 'Esta tecnología ya está al máximo')
  // The price depends on the level already reached, so it is worked out before the level goes up.
  pay(world, user, researchPrice(level), project.name)
  keepStored(planet, world.clock.now())
  planet.researches[project.key] = level + 1
}

export function forge(world: World, user: StoredUser, id: string, wanted: unknown): void {
  const planet = planetOf(world, user)
  const recipe = PlanetForgeRecipes.find((one) => one.id === id)
  if (!recipe) return refuse(404, 'Receta no encontrada')
  const { blueprint, category, currency, price, result } = recipe
  checkNoSecondRadar(planet, result)
  // Buildings are forged one at a time, whatever quantity was asked for.
  const quantity = category === 'buildings' ? 1 : checkedQuantity(wanted)
  // Without a command centre the level is 0, which is enough only for recipes that ask for none.
  const command = planet.buildings.find(({ type }) => type === 'command_center')?.level ?? 0
  if (command < recipe.commandLevel) {
    refuse(403, `Necesitas un centro de mando de nivel ${recipe.commandLevel}`)
  }
  const isLearned = planet.blueprints_unlocked.includes(id)
  const needs = Object.fromEntries(
    Object.entries(recipe.ingredients).map(([key, amount]) => [key, amount * quantity]),
  )
  // Ingredients grow with the quantity, but the blueprint doesn't: three units at 2 scrap each
  // need 6 scrap and one blueprint.
  if (blueprint && !isLearned) needs[blueprint] = 1
  // All needs are counted before the payment, so nobody pays for a forging that then lacks an
  // ingredient.
  const isShort = Object.entries(needs).some(([key, n]) => countHeld(world, user, key) < n)
  if (isShort) refuse(400, 'Recursos insuficientes')
  move(world, user, coinOf(currency), -price * quantity, 'td_forge', `Forja: ${recipe.name}`)
  takeItems(world, user, needs)
  give(world, user, result, quantity)
  // Only fleet recipes are learned for good. A recipe of another category that has a blueprint
  // uses one up each time.
  if (category === 'fleet' && !isLearned) planet.blueprints_unlocked.push(id)
}
