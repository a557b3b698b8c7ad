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

/** The game that was running when the phone dropped the page. */
export const useGameFromBefore = (isPlanetDefense: boolean) =>
  useWorkFromBefore(nameOf(isPlanetDefense), keptGame)

/**
 * Goes on with the game that the phone has dropped with its page, for example during a call: the
 * player may have paid Coins for it. `isReady` means that the planet's own towers are there.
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
    // Towers that another device has changed meanwhile are kept: the resumed game's old set would
    // replace them.
    const isOutdated = isPlanetDefense && JSON.stringify(game.exportTowers()) !== stored
    if (isOutdated) {
      game.entities.towers = towers
      // The laboratory's upgrades are applied to those towers again.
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
