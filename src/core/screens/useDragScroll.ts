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
    // The click that ends the drag comes first.
    setTimeout(() => (wasDragged = false))
  }
  element.addEventListener('pointerup', release, { signal })
  element.addEventListener('pointerleave', release, { signal })
  // Letting go over a button must not press it, and a picture or link must not be carried away.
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

/** A `ref` for a row that scrolls sideways: the mouse of a desktop drags it as a finger would. */
export const useDragScroll = () => attach
