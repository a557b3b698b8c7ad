import { rowsOf, asNumber, record, asText } from '@/core/kept'
import { wasTurnedAway } from '@/core/net/failures'
import { lastingDraft } from '@/core/session/lastingDraft'
import type { DefenseTower, SentTower } from '../defenceRecords'
import { sendUntilHeard } from '../play/sendUntilHeard'
import { loadPlanetDefenses, savePlanetDefenses } from './calls'

const sentTower = record<SentTower>({
  type: asText,
  gridX: asNumber,
  gridY: asNumber,
  level: asNumber,
})

/** The planet's latest towers, until the back end has them. They outlast the game that sent them. */
let unsaved: SentTower[] | null = null
let isSaving = false

/** Elsewhere, the planet may have been built on by then. */
const LASTS_MS = 24 * 3_600_000
/** The same on the device: a game goes on without signal, and the phone may drop its page. */
const left = () =>
  lastingDraft('planet-towers', record({ towers: rowsOf(sentTower) }), LASTS_MS, 'local')

/** Each save replaces the whole set, so two at once could end with the older one. */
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
        // What was built while an earlier try was under way goes along.
        sent = unsaved!
        return savePlanetDefenses(sent)
      },
      failure: 'Error saving defenses:',
    })
    // Whoever refuses this set would refuse it again. Once signed in anew, its player still has it.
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
  // Those of the one before on this phone may still be on their way.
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
