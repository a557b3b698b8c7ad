/*
 * Chooses between two picture components by looking the item key up in the build catalogue.
 */
import { ItemPicture } from '../items/ItemPicture'
import type { BuildingType } from '../planetRecords'
import { PlanetBuildCatalogue } from '../planetRules'
import { BuildingPicture } from './art/BuildingPicture'

/** Any item of the planet. A building kit shows the building. */
export function AssetPicture({ itemKey, className }: { itemKey: string; className?: string }) {
  if (PlanetBuildCatalogue.some(({ type }) => type === itemKey)) {
    return <BuildingPicture type={itemKey as BuildingType} className={className} />
  }
  // A key with "blueprint" anywhere in it counts as a blueprint; every other key falls back to a
  // part.
  const category = itemKey.includes('blueprint') ? 'blueprint' : 'part'
  return <ItemPicture {...{ itemKey, category, className }} />
}
