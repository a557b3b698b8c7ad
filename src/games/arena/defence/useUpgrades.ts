import { useQuery } from '@tanstack/react-query'
import { type RefObject, useEffect } from 'react'
import { isSame } from '@/core/writes/useForm'
import { planetQueries } from '../planet/queries'
import { researchLevelOf } from '../planetRules'
import { type DefenderEngine, multipliersOf } from './DefenderEngine'
import { defenderQueries } from './queries'

/** What each level of the planet's research adds to the damage of its towers. */
const PROTOCOL_DAMAGE = 0.15

/** Makes the towers as strong as the laboratory and, in its defence, the planet's research have made them. */
export function useUpgrades({
  isPlanetDefense,
  gameRef,
  isReady,
}: {
  isPlanetDefense: boolean
  gameRef: RefObject<DefenderEngine | null>
  /** The planet's own towers stand. */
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
    // Applied again, they would undo what the towers of a resumed game have gained.
    if (upgrades && !isSame(upgrades, game.metaUpgrades)) game.applyMetaUpgrades(upgrades)
  }, [levels, isReady, gameRef])
}
