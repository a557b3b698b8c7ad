import { useEffect, useRef } from 'react'

/**
 * Tells a slow write whether its screen is still open: a user who has left, perhaps to play or pay,
 * isn't led on. `isShown`: for a component that outlives its dialog.
 */
export function useIsHere(isShown = true): () => boolean {
  const isHere = useRef(false)
  useEffect(() => {
    isHere.current = isShown
    return () => void (isHere.current = false)
  }, [isShown])
  return () => isHere.current
}
