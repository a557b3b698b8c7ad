import DOMPurify from 'dompurify'
import { useEffect, useRef, useState } from 'react'
import { pageSizeOf } from '../pageLayout'

const PIXELS_PER_POINT = 96 / 72

/** Puts a document into the frame, and returns a function that measures its length. */
function fill(frame: HTMLIFrameElement, html: string, shortest: number) {
  const page = frame.contentDocument!
  const clean = DOMPurify.sanitize(html, { WHOLE_DOCUMENT: true, RETURN_DOM: true })
  page.documentElement.replaceWith(page.importNode(clean!, true))
  page.documentElement.style.overflow = 'hidden'
  return () => {
    // A document is never shorter than its frame, so the frame shrinks before it is measured.
    frame.style.height = `${shortest}px`
    const length = Math.max(shortest, page.documentElement.scrollHeight)
    frame.style.height = `${length}px`
    return length
  }
}

/**
 * A whole document of untrusted HTML, as wide as paper and shrunk to fit. Its frame runs no script
 * and keeps its styles apart from the application's.
 */
export function WhitePage({
  title,
  html,
  format,
}: {
  title: string
  html: string
  format: string | undefined
}) {
  const paper = pageSizeOf(format)
  const width = paper.width * PIXELS_PER_POINT
  const shortest = paper.height * PIXELS_PER_POINT
  const box = useRef<HTMLDivElement>(null)
  const frame = useRef<HTMLIFrameElement>(null)
  const [loads, setLoads] = useState(0)
  const [room, setRoom] = useState(0)
  const [length, setLength] = useState(shortest)

  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => setRoom(entry!.contentRect.width))
    observer.observe(box.current!)
    return () => observer.disconnect()
  }, [])

  const isInSight = room > 0
  useEffect(() => {
    if (loads === 0 || !isInSight) return
    const lengthNow = fill(frame.current!, html, shortest)
    const pictures = [...frame.current!.contentDocument!.images]
    let isShown = true
    const measure = () => isShown && setLength(lengthNow())
    measure()
    if (pictures.length > 0)
      void Promise.allSettled(pictures.map((one) => one.decode())).then(measure)
    return () => void (isShown = false)
  }, [html, shortest, loads, isInSight])

  return (
    <div
      ref={box}
      style={{ aspectRatio: `${width} / ${length}`, maxWidth: width }}
      className="relative mx-auto w-full overflow-hidden rounded-sm bg-white shadow-lg ring-1 ring-line"
    >
      <iframe
        ref={frame}
        title={title}
        // "allow-same-origin" lets this code fill and measure the frame. Without "allow-scripts" no
        // script runs in it.
        sandbox="allow-same-origin"
        srcDoc="<!doctype html>"
        inert
        onLoad={() => setLoads((count) => count + 1)}
        style={{ width, scale: room / width }}
        className="absolute top-0 left-0 max-w-none origin-top-left scheme-light"
      />
    </div>
  )
}
