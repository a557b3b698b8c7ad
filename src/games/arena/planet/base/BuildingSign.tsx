/*
 * Writes a building's name and level, with a health bar and a repair button where they apply. It
 * holds no state: the caller runs the repair and reports through `isBusy` that the button must
 * wait.
 */
import type { PlanetBuilding } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { buildingName, isDamaged } from './production'

/** A building's name and state, below it. The sign has the same size at every zoom. */
export function BuildingSign({
  building,
  onRepair,
  isBusy,
}: {
  building: PlanetBuilding
  onRepair: () => void
  isBusy: boolean
}) {
  const { type, level, current_hp, max_hp } = building
  // With 30 of 120 points this is 25, a bar in the coin colour; from 50 on it is green. Points
  // below zero count as 0. A `max_hp` of 0 gives no usable number, which is why the bar is then
  // left out.
  const percent = Math.max(0, (current_hp / max_hp) * 100)
  return (
    <span className="planet-sign">
      <span className="planet-label">
        {buildingName(type)} <b>Lvl {level}</b>
      </span>
      {max_hp > 0 && (
        <span
          role="meter"
          aria-label={`Vida de ${buildingName(type)}`}
          aria-valuenow={Math.round(percent)}
          className="block h-[3px] w-9 overflow-hidden rounded-full bg-line"
        >
          <span
            className={cx(
              'block h-full',
              percent === 0 ? 'bg-bad' : percent < 50 ? 'bg-coin' : 'bg-good',
            )}
            style={{ width: `${percent}%` }}
          />
        </span>
      )}
      {isDamaged(building) && (
        <button type="button" disabled={isBusy} onClick={onRepair} className="planet-repair">
          🔧 Reparar
        </button>
      )}
    </span>
  )
}
