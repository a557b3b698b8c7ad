import { useEffect, useEffectEvent, useState } from 'react'
import { flushSync } from 'react-dom'

const withoutGroups = (typed: string) => typed.replace(/[.,](?=\d{3}(?!\d))/g, '')

/** The whole number in a typed text: 1250 for "1.250", 2 for "2.7", 0 without one. */
export const wholeNumber = (typed: string) => Number.parseInt(withoutGroups(typed), 10) || 0

/** Whether `wholeNumber` leaves out a fraction: true for "2,5". */
export const hasFraction = (typed: string) => /[.,]\d*[1-9]/.test(withoutGroups(typed))

/** Says what a typed fraction counts as, while it is typed: Enter may send the form at once. */
export const fractionError = (typed: string, value: number) =>
  hasFraction(typed) && `Sin decimales: cuenta como ${value}`

/** Keys that send the sale from any field. */
const SENDING_KEYS = /^(Enter|F\d+)$/

/**
 * The text of a number's field. It stays as typed until the field is left: rewritten with each key,
 * an emptied field would turn a typed 50 into 150.
 * `onRead` gets the text with each key. `onDone` gets it once the field is left or sent, for what
 * can't be undone: the first "1" of "11" would leave one traveller of twelve.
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

  // A field may be sent before it is left: by a button on an iPhone, or by Enter.
  const finishBefore = useEffectEvent((event: Event) => {
    const isEnd =
      event instanceof KeyboardEvent
        ? SENDING_KEYS.test(event.key)
        : event.target !== document.activeElement
    // The number has to be set before the press does its work.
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
    /** Forgets the typed text, because something else has set the number. */
    drop: () => setTyped(null),
  }
}
