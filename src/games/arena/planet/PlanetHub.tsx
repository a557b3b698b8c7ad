import { useQuery } from '@tanstack/react-query'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { FoundedPlanet } from './FoundedPlanet'
import { PlanetWorldMap } from './PlanetWorldMap'
import { planetQueries } from './queries'

/** The planet of the Revavuzu. `onDefend` begins the defence with the planet's own towers. */
export function PlanetHub({ onDefend }: { onDefend: () => void }) {
  const read = useQuery(planetQueries.state)
  const { data: state, dataUpdatedAt } = read
  // Also when only a later read fails: figures from before a purchase are wrong.
  if (hasFailed(read) || read.isError) {
    return <ReadFailure read={read} failure="Error al cargar el planeta" />
  }
  if (!state) {
    return (
      <p role="status" className="grid grow place-content-center text-soft">
        Cargando Planeta...
      </p>
    )
  }
  if (state.needsSettlement) return <PlanetWorldMap mode="settle" />
  return (
    <FoundedPlanet
      state={state}
      readAt={dataUpdatedAt}
      onReturn={() => void read.refetch()}
      onDefend={onDefend}
    />
  )
}
