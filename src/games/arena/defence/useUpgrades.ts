import { useQuery } from '@tanstack/react-query'
import { type RefObject, useEffect } from 'react'
import { isSame } from '@/core/writes/useForm'
import { planetQueries } from '../planet/queries'
import { researchLevelOf } from '../planetRules'
import { type DefenderEngine, multipliersOf } from './DefenderEngine'
import { defenderQueries } from './queries'

/** How much each level of the planet's research adds to its towers' damage. */
const PROTOCOL_DAMAGE = 0.15

/**
 * Applies the laboratory's upgrades to the towers and, in a planet's defence, those of its
 * research.
 */
export function useUpgrades({
  isPlanetDefense,
  gameRef,
  isReady,
}: {
  isPlanetDefense: boolean
  gameRef: RefObject<DefenderEngine | null>
  /** Whether the planet's own towers are there. */
  isReady: boolean
}): void {
  const levels = useQuery(defenderQueries.levels).data
  const { data: base } = useQuery({ ...planetQueries.state, enabled: isPlanetDefense })
  const protocols = base ? researchLevelOf(base, 'defense') : 0
  useEffect(() => {
    gameRef.current!.damageFactor = 1 + PROTOCOL_DAMAGE * protocols
  }, [protocols, gameRef])
  useEffect(() => {
    const game = gameRef.current!
    const upgrades = levels && multipliersOf(levels)
    // Applied only once: a second time undoes what the towers of a resumed game have gained.
    if (upgrades && !isSame(upgrades, game.metaUpgrades)) game.applyMetaUpgrades(upgrades)
  }, [levels, isReady, gameRef])
}
