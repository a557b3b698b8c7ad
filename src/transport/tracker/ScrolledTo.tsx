import { useEffect, useRef } from 'react'

/** Stands in a ride that was just ordered: a small phone would show only the emptied form below it. */
export function ScrolledTo() {
  const mark = useRef<HTMLSpanElement>(null)
  useEffect(() => mark.current?.parentElement?.scrollIntoView(), [])
  return <span ref={mark} hidden />
}
