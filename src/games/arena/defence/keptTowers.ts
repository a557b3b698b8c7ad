import { rowsOf, asNumber, record, asText } from '@/core/kept'
import { wasTurnedAway } from '@/core/net/failures'
import { timedDraft } from '@/core/session/timedDraft'
import type { DefenseTower, SentTower } from '../defenceRecords'
import { sendUntilHeard } from '../play/sendUntilHeard'
import { loadPlanetDefenses, savePlanetDefenses } from './calls'

export const sentTower = record<SentTower>({
  type: asText,
  gridX: asNumber,
  gridY: asNumber,
  level: asNumber,
})

/** The planet's latest towers, until the back end has them. They outlast the game that sent them. */
let unsaved: SentTower[] | null = null
let isSaving = false

/** After this time, the planet may have been changed on another device. */
const LASTS_MS = 24 * 3_600_000
/**
 * The same towers on the device: a game goes on without a connection, and the phone may drop the
 * page.
 */
const left = () =>
  timedDraft('kept:planet-towers', record({ towers: rowsOf(sentTower) }), LASTS_MS, 'local')

/** Sends one set at a time: each replaces the whole set, and of two at once the older might win. */
export async function keepTowers(towers: SentTower[]): Promise<void> {
  const own = left()
  own.write({ towers })
  unsaved = towers
  if (isSaving) return
  isSaving = true
  while (unsaved) {
    let sent: SentTower[] = unsaved
    const saving = sendUntilHeard({
      send() {
        // Towers that were built during an earlier try are included.
        sent = unsaved!
        return savePlanetDefenses(sent)
      },
      failure: 'Error saving defenses:',
    })
    // A refused set is dropped, as it would be refused again. After an expired session it stays,
    // and is sent after the next sign-in.
    const staysHere = await saving.then(() => {
      console.info('Defensas guardadas')
      return false
    }, wasTurnedAway)
    if (unsaved === sent) {
      unsaved = null
      if (!staysHere) own.write(null)
    }
  }
  isSaving = false
}

export async function readTowers(): Promise<DefenseTower[]> {
  // Towers from an earlier page may not have been sent yet.
  const own = left().read()
  if (own) {
    if (!isSaving) void keepTowers(own.towers)
    return own.towers.map(({ type, gridX, gridY, level }) => ({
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
