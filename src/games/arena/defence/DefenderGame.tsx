import { UnbuiltScreen } from '@/app/UnbuiltScreen'

/** Still to come. */
export function DefenderGame(_: {
  /** Begins with the planet's own towers, and keeps them. */
  isPlanetDefense: boolean
  onLeave: () => void
}) {
  return <UnbuiltScreen />
}
