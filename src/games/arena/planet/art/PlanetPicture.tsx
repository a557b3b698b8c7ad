import type { Biome } from '@/games/arena/planetRecords'
import { PlanetBiomes } from '../vocabulary'
import planets from './planets.svg?raw'

const DRAWINGS = { __html: planets }

/** A planet of that biome, seen from space. */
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
      {/* Not `hidden`: gradients inside it would not be painted. */}
      <span className="absolute size-0 overflow-hidden" dangerouslySetInnerHTML={DRAWINGS} />
      <svg viewBox="-100 -100 200 200" className="size-full overflow-visible">
        <use href={`#pl-${name}`} x="-100" y="-100" width="200" height="200" />
      </svg>
    </span>
  )
}
