import { useEffect, useRef } from 'react'

/**
 * Tells a slow write whether its screen is still there. Whoever has left it isn't led on: they may be
 * playing or paying elsewhere by now. `isShown`: for one that outlives its dialog.
 */
export function useIsHere(isShown = true): () => boolean {
  const isHere = useRef(false)
  useEffect(() => {
    isHere.current = isShown
    return () => void (isHere.current = false)
  }, [isShown])
  return () => isHere.current
}
