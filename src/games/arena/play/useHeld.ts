import { useEffect, useState } from 'react'
import { Held } from './Held'
import { onFocusLost } from './onFocusLost'

/** These keys would also scroll the page, or press the last button again. */
const PAGE_KEYS = [' ', 'arrowup', 'arrowdown', 'arrowleft', 'arrowright']
/** Keys pressed here are for typing or for an answer, not for the game. */
const NOT_PLAYING = 'input, textarea, select, [role=dialog], [role=alertdialog]'

/**
 * The keys that are held while the game is played, by their names in lower case. `TouchPad` adds
 * its buttons.
 */
export function useHeld(isPlaying: boolean): Held {
  const [held] = useState(() => new Held())
  useEffect(() => {
    if (!isPlaying) return
    const listening = new AbortController()
    const { signal } = listening
    const onDown = (event: KeyboardEvent) => {
      if (event.ctrlKey || event.metaKey || event.altKey) return
      if ((event.target as Element).closest?.(NOT_PLAYING)) return
      const key = event.key.toLowerCase()
      if (PAGE_KEYS.includes(key)) event.preventDefault()
      // A key that was held before the match, or before the window came back, only sends
      // repetitions.
      if (!event.repeat || !held.has(key)) held.press(key)
    }
    window.addEventListener('keydown', onDown, { signal })
    window.addEventListener('keyup', ({ key }) => held.release(key.toLowerCase()), { signal })
    const stopWatching = onFocusLost(() => held.releaseAll())
    return () => {
      listening.abort()
      stopWatching()
      held.releaseAll()
    }
  }, [isPlaying, held])
  return held
}
