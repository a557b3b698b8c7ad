import { useEffect, useRef } from 'react'

/**
 * Tells a slow write whether its screen is still there. Whoever has left it isn't led on: they may be
 * playing or paying elsewhere by now.
 */
export function useIsHere(): () => boolean {
  const isHere = useRef(false)
  useEffect(() => {
    isHere.current = true
    return () => void (isHere.current = false)
  }, [])
  return () => isHere.current
}
