/*
 * Draws one slot of the base as a button, with its building or an invitation to build. The tile
 * decides nothing about a tap: filled or empty, it calls `onClick`, and the caller picks what
 * follows.
 */
import { Plus } from 'lucide-react'
import type { CSSProperties } from 'react'
import type { PlanetBuilding } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'
import { BuildingPicture } from '../art/BuildingPicture'
import { buildingName } from './production'

/** A slot of the base. */
export function Tile({
  slot,
  building,
  isPlacing,
  style,
  onClick,
}: {
  slot: number
  /**
   * Undefined for an empty slot. Its type is also the picture's key, so a different building
   * starts without the earlier one's failed loads. At 0 points or fewer it is drawn as destroyed.
   */
  building?: PlanetBuilding
  /**
   * Changes empty slots only: they get a louder invitation and the awaited look. Built slots stay
   * as they are.
   */
  isPlacing: boolean
  /**
   * Comes from the caller, which thus controls where the tile lies.
   */
  style: CSSProperties
  onClick: () => void
}) {
  const invitation = isPlacing ? 'CONSTRUIR AQUÍ' : 'Construir'
  return (
    <button
      type="button"
      style={style}
      onClick={onClick}
      aria-label={
        building
          ? `Slot ${slot}: ${buildingName(building.type)} Lvl ${building.level}`
          : `Slot ${slot}: ${invitation}`
      }
      className={cx('planet-tile', building ? 'is-built' : isPlacing && 'is-awaited')}
    >
      <span className="planet-upright">
        {building ? (
          <BuildingPicture
            key={building.type}
            type={building.type}
            className={cx('planet-building', building.current_hp <= 0 && 'is-destroyed')}
          />
        ) : (
          <span className="planet-invitation">
            <Plus /> {invitation}
          </span>
        )}
      </span>
    </button>
  )
}
