import type { Biome } from '@/games/arena/planetRecords'
import { PlanetBiomes } from '../vocabulary'
import planets from './planets.svg?raw'

const DRAWINGS = { __html: planets }

/** A planet with this biome, seen from space. */
export function PlanetPicture({
  biome,
  className,
}: {
  biome: string | null | undefined
  className?: string
}) {
  const name: Biome = biome && biome in PlanetBiomes ? (biome as Biome) : 'cybernetic'
  return (
    <span aria-hidden className={className}>
      {/* Not `hidden`, as browsers don't paint gradients from there. */}
      <span className="absolute size-0 overflow-hidden" dangerouslySetInnerHTML={DRAWINGS} />
      <svg viewBox="-100 -100 200 200" className="size-full overflow-visible">
        <use href={`#pl-${name}`} x="-100" y="-100" width="200" height="200" />
      </svg>
    </span>
  )
}
