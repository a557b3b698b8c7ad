import { timeHere } from '@/core/dates/backendClock'
import type { PlanetExploration, PlanetState } from '@/games/arena/planetRecords'

export interface Fleet {
  /** 0 without a radar, or with a destroyed one. */
  radarLevel: number
  vehicles: number
  /** The expeditions that occupy the radar, in the order received. */
  expeditions: PlanetExploration[]
  /** How many more can start. */
  available: number
  freeVehicles: number
}

export function fleetOf(state: PlanetState): Fleet {
  const radar = state.buildings?.find(({ type }) => type === 'radar')
  const radarLevel = radar && radar.current_hp > 0 ? radar.level : 0
  const scouts = state.inventory?.find(({ item_key }) => item_key === 'scout_vehicle_v1')
  const vehicles = scouts?.quantity ?? 0
  const expeditions = (state.activeExplorations ?? []).filter(
    ({ status }) => status === 'scanning' || status === 'failed',
  )
  return {
    radarLevel,
    vehicles,
    expeditions,
    available: Math.max(0, Math.min(radarLevel, vehicles) - expeditions.length),
    freeVehicles: Math.max(0, vehicles - expeditions.length),
  }
}

const endOf = ({ ends_at }: PlanetExploration) => timeHere(ends_at)

/**
 * When the expedition of the countdown ends. It is the first that still runs, not the one that ends
 * soonest.
 */
export function nextEnd(state: PlanetState, readAt: number): number | undefined {
  const running = state.activeExplorations?.find((one) => endOf(one) > readAt)
  return running && endOf(running)
}

export type Progress = 'running' | 'finished' | 'failed'

export function progressOf(exploration: PlanetExploration, now: number): Progress {
  if (exploration.status === 'failed') return 'failed'
  return now >= endOf(exploration) ? 'finished' : 'running'
}

/** For example "1h 2m 5s". */
export function countdownText(ms: number): string {
  const seconds = Math.floor(ms / 1000)
  return `${Math.floor(seconds / 3600)}h ${Math.floor(seconds / 60) % 60}m ${seconds % 60}s`
}
