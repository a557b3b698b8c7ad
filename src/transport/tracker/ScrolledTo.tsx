import { useEffect, useRef } from 'react'

/** Stands in a ride that was just ordered: a small phone would show only the emptied form below it. */
export function ScrolledTo() {
  const mark = useRef<HTMLSpanElement>(null)
  useEffect(() => {
    // Newer browsers return a promise, which React would call as the effect's end.
    mark.current?.parentElement?.scrollIntoView()
  }, [])
  return <span ref={mark} hidden />
}
