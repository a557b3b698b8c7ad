import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import type { DefenseTower } from '../defenceRecords'
import type { DefenderEngine } from './DefenderEngine'
import { keepTowers, readTowers } from './keptTowers'

export type TowersState = 'reading' | 'failed' | 'there'

/**
 * Begins a game with the planet's towers, and stores them for the next one, however this one ends.
 * Before they are read nothing can be built or stored: the first new tower would replace the whole
 * stored set.
 */
export function usePlanetTowers(
  isPlanetDefense: boolean,
  gameRef: RefObject<DefenderEngine | null>,
) {
  const [state, setState] = useState<TowersState>('reading')
  const [readings, setReadings] = useState(1)
  /** The set that is stored or being sent; undefined until it was read. */
  const kept = useRef<string>(undefined)

  useEffect(() => {
    if (!isPlanetDefense) return
    let isAwaited = true
    const take = (towers: DefenseTower[]) => {
      if (!isAwaited) return
      gameRef.current!.importTowers(towers)
      kept.current = JSON.stringify(gameRef.current!.exportTowers())
      setState('there')
    }
    const fail = (failure: unknown) => {
      logFailure('Error loading defenses:', failure)
      if (isAwaited) setState('failed')
    }
    readTowers().then(take, fail)
    return () => {
      isAwaited = false
    }
  }, [isPlanetDefense, readings, gameRef])

  const keep = () => {
    const towers = gameRef.current?.exportTowers()
    if (!towers || kept.current === undefined || kept.current === JSON.stringify(towers)) return
    kept.current = JSON.stringify(towers)
    void keepTowers(towers)
  }
  useKeepOnLeaving(keep)
  // When the screen closes, `useKeepOnLeaving` comes too late: the game is already gone.
  const keepNow = useEffectEvent(keep)
  useLayoutEffect(() => () => keepNow(), [])

  const readAgain = () => {
    kept.current = undefined
    setState('reading')
    setReadings((count) => count + 1)
  }
  return { state: isPlanetDefense ? state : 'there', keep, readAgain }
}
