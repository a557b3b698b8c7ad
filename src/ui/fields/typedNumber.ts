import { useEffect, useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'

const withoutGroups = (typed: string) => typed.replace(/[.,](?=\d{3}(?!\d))/g, '')

/** The whole number in a typed text: 1250 for "1.250", 2 for "2.7", 0 for none. */
export const wholeNumber = (typed: string) => Number.parseInt(withoutGroups(typed), 10) || 0

/** Whether `wholeNumber` would leave something out: true for "2,5". */
export const hasFraction = (typed: string) => /[.,]\d*[1-9]/.test(withoutGroups(typed))

/** For a field in which a fraction stands: Enter sends the form while it does. */
export const fractionError = (typed: string, value: number) =>
  hasFraction(typed) && `Sin decimales: cuenta como ${value}`

/** The till's keys work from any field, as Enter does. */
const SENDING_KEYS = /^(Enter|F\d+)$/

/**
 * The text of a field for a number. Rewritten at each key, an emptied field would turn a typed 50 into
 * 150. `onRead` comes with each key, for a sum in sight or a form. But a number on its way to another
 * one isn't meant yet: the first "1" of "11" would leave one traveller of twelve. So what can't be
 * taken back waits for `onDone`: the field is left or sent, or anything else is pressed.
 */
export function useTypedNumber(
  shown: string,
  { onRead, onDone }: { onRead?: (text: string) => void; onDone?: (text: string) => void },
) {
  const [typed, setTyped] = useState<string | null>(null)
  const finish = () => {
    if (typed === null) return
    setTyped(null)
    onDone?.(typed)
  }

  // On an iPhone a field keeps its focus while a button is pressed; a key that sends leaves it nowhere.
  const finishBefore = useEffectEvent((event: Event) => {
    const isEnd =
      event instanceof KeyboardEvent
        ? SENDING_KEYS.test(event.key)
        : event.target !== document.activeElement
    // What was pressed has to find the number.
    if (isEnd) flushSync(finish)
  })
  const isAwaited = typed !== null && onDone !== undefined
  useEffect(() => {
    if (!isAwaited) return
    const listening = new AbortController()
    for (const type of ['click', 'keydown'])
      window.addEventListener(type, finishBefore, { capture: true, signal: listening.signal })
    return () => listening.abort()
  }, [isAwaited])

  return {
    text: typed ?? shown,
    type: (text: string) => {
      setTyped(text)
      onRead?.(text)
    },
    finish,
    /** Something else has set the number. */
    drop: () => setTyped(null),
  }
}
