/*
 * Draws a building from an image file named after its type, and falls back in steps when a file
 * doesn't load. Each failed load raises a counter, and the counter alone decides whether the
 * picture, the concept image or an icon is shown.
 */
import { FlaskConical, Hammer, Landmark, Pickaxe, RadioTower, Zap } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import type { BuildingType } from '@/games/arena/planetRecords'
import { cx } from '@/ui/cx'

const FOLDER = '/assets/games/td'

/** Shown when a picture doesn't load. */
const ICONS: Record<BuildingType, ReactNode> = {
  radar: <RadioTower />,
  node: <Pickaxe />,
  power_plant: <Zap />,
  command_center: <Landmark />,
  forge: <Hammer />,
  research_center: <FlaskConical />,
  storage: null,
  factory: null,
}

/** A building as it is shown on the base. */
export function BuildingPicture({
  type,
  standIn = 'icon',
  className,
}: {
  type: BuildingType
  standIn?: 'icon' | 'concept'
  className?: string
}) {
  // Isn't reset when `type` changes. A caller that swaps buildings in one place needs a key by
  // type, as `Tile` has, or the new building inherits the old one's failures.
  const [failures, setFailures] = useState(0)
  // With 'icon', the first failure leads to the icon. With 'concept', failure 1 tries
  // concept_main.png and failure 2 ends at the icon.
  if (failures > 0 && (standIn === 'icon' || failures > 1)) {
    return (
      <span className={cx('grid place-items-center text-accent [&>svg]:size-1/3', className)}>
        {ICONS[type]}
      </span>
    )
  }
  return (
    <img
      src={`${FOLDER}/${failures === 0 ? type : 'concept_main'}.png`}
      alt=""
      draggable={false}
      onError={() => setFailures(failures + 1)}
      className={cx('object-contain', className)}
    />
  )
}
