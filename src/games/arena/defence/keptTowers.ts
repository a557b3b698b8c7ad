import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import type { DefenseTower, SentTower } from '../defenceRecords'
import { loadPlanetDefenses, savePlanetDefenses } from './calls'

const TRY_AGAIN_MS = 3000
const TOO_OFTEN = 429

/** The planet's latest towers, until the back end has them. They outlast the game that sent them. */
let unsaved: SentTower[] | null = null
let isSaving = false

/** Each save replaces the whole set, so two at once could end with the older one. */
export async function keepTowers(towers: SentTower[]): Promise<void> {
  unsaved = towers
  if (isSaving) return
  isSaving = true
  while (unsaved) {
    const sent: SentTower[] = unsaved
    let isDone = true
    try {
      await savePlanetDefenses(sent)
      console.info('Defensas guardadas')
    } catch (failure) {
      logFailure('Error saving defenses:', failure)
      // Whoever refuses this set would refuse it again.
      isDone = !isOutcomeUnknown(failure) && statusOf(failure) !== TOO_OFTEN
      if (!isDone) await new Promise((resolve) => setTimeout(resolve, TRY_AGAIN_MS))
    }
    if (isDone && unsaved === sent) unsaved = null
  }
  isSaving = false
}

export async function readTowers(): Promise<DefenseTower[]> {
  if (unsaved) {
    return unsaved.map(({ type, gridX, gridY, level }) => ({
      tower_type: type,
      grid_x: gridX,
      grid_y: gridY,
      level,
    }))
  }
  const { success, towers } = await loadPlanetDefenses()
  if (!success) throw new Error('The answer has no towers')
  return towers
}
