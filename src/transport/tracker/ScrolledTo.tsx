import { useEffect, useRef } from 'react'

/** Scrolls a ride that was just ordered into sight: a small phone shows only the empty form below it. */
export function ScrolledTo() {
  const mark = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    // Nothing is returned: newer browsers return a promise, which React calls as the effect's cleanup.
    mark.current?.parentElement?.scrollIntoView()
  }, [])
  return <span ref={mark} hidden />
}
