/** A mouse that moves less than this between press and release has clicked. */
const CLICK_PX = 5
/** The row goes further than the mouse, so that a short drag crosses a long row. */
const SPEED = 2

function dragToScroll(element: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let drag: { x: number; left: number } | null = null
  let wasDragged = false
  element.style.cursor = 'grab'

  element.addEventListener(
    'pointerdown',
    ({ button, pointerType, clientX }) => {
      // Fingers scroll by themselves.
      if (button !== 0 || pointerType !== 'mouse') return
      drag = { x: clientX, left: element.scrollLeft }
      Object.assign(element.style, { cursor: 'grabbing', userSelect: 'none' })
    },
    { signal },
  )
  element.addEventListener(
    'pointermove',
    ({ clientX }) => {
      if (!drag) return
      const moved = drag.x - clientX
      wasDragged ||= Math.abs(moved) >= CLICK_PX
      if (wasDragged) element.scrollLeft = drag.left + SPEED * moved
    },
    { signal },
  )
  const release = () => {
    drag = null
    Object.assign(element.style, { cursor: 'grab', userSelect: '' })
    // Reset after the click that ends the drag.
    setTimeout(() => (wasDragged = false))
  }
  element.addEventListener('pointerup', release, { signal })
  element.addEventListener('pointerleave', release, { signal })
  // A drag that ends on a button doesn't press it, and pictures and links aren't dragged away.
  element.addEventListener(
    'click',
    (event) => {
      if (!wasDragged) return
      event.preventDefault()
      event.stopPropagation()
    },
    { capture: true, signal },
  )
  element.addEventListener('dragstart', (event) => event.preventDefault(), { signal })
  return () => listening.abort()
}

const attach = (element: HTMLElement | null) => (element ? dragToScroll(element) : undefined)

/** A `ref` for a row that scrolls sideways: a mouse can drag it like a finger. */
export const useDragScroll = () => attach
