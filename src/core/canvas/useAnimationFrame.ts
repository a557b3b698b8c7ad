import { useEffect, useEffectEvent } from 'react'
import { eachFrame } from './eachFrame'

/** Runs `callback` in every frame. A new closure doesn't restart the loop. */
export function useAnimationFrame(callback: (ms: number) => void): void {
  const step = useEffectEvent(callback)
  useEffect(() => eachFrame((ms) => step(ms)), [])
}
