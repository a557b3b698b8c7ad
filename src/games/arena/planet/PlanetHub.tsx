import { UnbuiltScreen } from '@/app/UnbuiltScreen'

/** Still to come. `onDefend` begins the defence with the planet's own towers. */
export function PlanetHub(_: { onDefend: () => void }) {
  return <UnbuiltScreen />
}
