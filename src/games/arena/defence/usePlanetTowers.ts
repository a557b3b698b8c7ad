import { useEffect, useEffectEvent, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import type { DefenseTower } from '../defenceRecords'
import { readTowers } from './keptTowers'

export type TowersState = 'reading' | 'failed' | 'there'

/**
 * Reads the planet's towers for a game that begins with them. Until they are there nothing may be
 * built or saved: the first new tower would replace the whole stored set.
 */
export function usePlanetTowers(
  isPlanetDefense: boolean,
  restore: (towers: DefenseTower[]) => void,
) {
  const [state, setState] = useState<TowersState>('reading')
  const [readings, setReadings] = useState(1)
  const arrive = useEffectEvent(restore)
  useEffect(() => {
    if (!isPlanetDefense) return
    let isAwaited = true
    const take = (towers: DefenseTower[]) => {
      if (!isAwaited) return
      arrive(towers)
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
  }, [isPlanetDefense, readings])
  const readAgain = () => {
    setState('reading')
    setReadings((count) => count + 1)
  }
  return { state: isPlanetDefense ? state : 'there', readAgain }
}
