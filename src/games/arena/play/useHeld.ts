import { useEffect, useState } from 'react'
import { Held } from './Held'
import { onFocusLost } from './onFocusLost'

/** These would scroll the page, or press the button that was pressed last. */
const PAGE_KEYS = [' ', 'arrowup', 'arrowdown', 'arrowleft', 'arrowright']
/** Somebody writes here, or answers a question. */
const NOT_PLAYING = 'input, textarea, select, [role=dialog], [role=alertdialog]'

/** What is held while one plays, by the keys' names in lower case. `TouchPad` adds its buttons. */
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
      // Who holds it since before the match, or since the window came back, is only heard repeating.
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
