import type { BuildingType, PlanetBuilding, PlanetState } from '@/games/arena/planetRecords'
import { baseHashrate } from '@/games/arena/planetRules'

const SECONDS_PER_HOUR = 3600

/** What is in the storage, counted on for each second since the state was read. */
export function inStorage(state: PlanetState, readAt: number, now: number): number {
  const { isStorageFull, efficiency, currentStorage, coinsPerHour = 0, storageLimit = 0 } = state
  if (isStorageFull || !(efficiency > 0)) return currentStorage
  const seconds = Math.max(0, Math.floor((now - readAt) / 1000))
  const grown = currentStorage + (coinsPerHour * seconds) / SECONDS_PER_HOUR
  return Math.max(currentStorage, Math.min(storageLimit, grown))
}

/** How full the storage is, in percent; 0 for one without any room. */
export const percentFull = (stored: number, limit: number) =>
  limit > 0 ? Math.round((stored / limit) * 100) : 0

export type BaseMood = 'attacked' | 'zero' | 'low' | 'active'

/** The state of the base, which decides the light of its tiles. */
export function moodOf({ planet, efficiency }: PlanetState): BaseMood {
  if (planet.is_attacked) return 'attacked'
  if (efficiency === 0) return 'zero'
  return efficiency < 1 ? 'low' : 'active'
}

/** For example "POWER PLANT". */
export const buildingName = (type: BuildingType | null | undefined) =>
  type?.replace('_', ' ').toUpperCase() ?? ''

export const isDamaged = ({ current_hp, max_hp }: PlanetBuilding) =>
  current_hp < max_hp && current_hp >= 0

const DESCRIPTIONS: Partial<Record<BuildingType, string>> = {
  node: 'Aumenta la potencia de minado de DataCoins en el sector.',
  power_plant: 'Genera energía necesaria para mantener otros módulos activos.',
  radar: 'Mejora la precisión y desbloquea materiales más raros durante el escaneo.',
  storage: 'Aumenta el límite de monedas que puedes acumular antes de que el minado se detenga.',
  command_center: 'Desbloquea nuevos slots de construcción y defensas.',
}
export const descriptionOf = (type: BuildingType) => DESCRIPTIONS[type]

/** What a building yields at a level, as the upgrade dialog says it. */
export function yieldOf(
  type: BuildingType,
  level: number,
  buildings: readonly PlanetBuilding[],
): string {
  switch (type) {
    case 'command_center':
      return `${100 * level} H/s`
    case 'radar':
      return `+${2 * (level - 1)}% / x${(1 + 0.5 * (level - 1)).toFixed(1)}`
    case 'storage':
      return `${(baseHashrate(buildings) * level * 3).toFixed(0)} DC`
    default:
      return `${10 * level} H/s`
  }
}

export const attributeOf = (type: BuildingType) =>
  ({
    node: 'Potencia Minado',
    command_center: 'Potencia Minado',
    radar: 'Suerte / Recursos',
    storage: 'Capacidad Almacén',
    power_plant: 'Capacidad',
    forge: 'Capacidad',
    research_center: 'Capacidad',
    factory: 'Capacidad',
  })[type]
