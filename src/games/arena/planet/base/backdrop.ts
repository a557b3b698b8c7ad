import { safeHref } from '@/core/links/sitePaths'
import type { PlanetIdentity } from '@/games/arena/planetRecords'
import { biomeLook } from '../vocabulary'

/** The picture that its owner chose, darkened, or else the light of its biome. */
export function backdropOf({ image_url, settlement_biome }: PlanetIdentity): string {
  const picture = safeHref(image_url)
  if (!picture) return biomeLook(settlement_biome).tint
  const veil = 'rgb(10 12 18 / 0.7)'
  return `linear-gradient(${veil}, ${veil}), url(${JSON.stringify(picture)}) center / cover fixed`
}

/** The sky behind the base. */
export const skyOf = ({ settlement_biome }: PlanetIdentity) =>
  `radial-gradient(120% 70% at 60% 25%, ${biomeLook(settlement_biome).explored}, #0a0d1a)`
