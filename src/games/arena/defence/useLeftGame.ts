import { type RefObject, useEffect, useEffectEvent, useRef } from 'react'
import { like } from '@/core/kept'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { forgetKeptWork, keepInHiddenPage, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { type DefenderEngine, type KeptGame, NEW_GAME } from './DefenderEngine'

const nameOf = (isPlanetDefense: boolean) => (isPlanetDefense ? 'planet-defence' : 'revavuzu')

const keptGame = like({
  ...NEW_GAME,
  entities: { enemies: [], towers: [], bullets: [] },
} as unknown as KeptGame)

/** The game that a phone has dropped with its page. */
export const useGameFromBefore = (isPlanetDefense: boolean) =>
  useWorkFromBefore(nameOf(isPlanetDefense), keptGame)

/**
 * A call may cost the page, and with it Coins that the game had taken: the next game goes on from there.
 * `isReady`: the planet's own towers stand.
 */
export function useLeftGame({
  isPlanetDefense,
  gameRef,
  isPrecious,
  isReady,
  onResume,
}: {
  isPlanetDefense: boolean
  gameRef: RefObject<DefenderEngine | null>
  isPrecious: boolean
  isReady: boolean
  onResume: () => void
}): void {
  const name = nameOf(isPlanetDefense)
  const left = useRef(useGameFromBefore(isPlanetDefense))
  const resume = useEffectEvent(() => {
    if (!left.current) return
    const game = gameRef.current!
    const [{ towers }, stored] = [game.entities, JSON.stringify(game.exportTowers())]
    game.importGame(left.current)
    // Another device has built on the planet since, and the old set would take the place of the new one.
    const isOutdated = isPlanetDefense && JSON.stringify(game.exportTowers()) !== stored
    if (isOutdated) {
      game.entities.towers = towers
      // Those of the laboratory may be another's by now.
      game.applyMetaUpgrades({})
    }
    left.current = undefined
    forgetKeptWork(name)
    onResume()
  })
  useEffect(() => {
    if (isReady) resume()
  }, [isReady])
  useKeepOnLeaving(() => {
    if (left.current) return
    forgetKeptWork(name)
    const game = gameRef.current
    if (game && isPrecious) keepInHiddenPage(name, game.exportGame())
  })
}
