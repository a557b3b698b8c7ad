import {
  elementScroll,
  observeElementOffset,
  observeElementRect,
  observeWindowOffset,
  observeWindowRect,
  Virtualizer,
  type VirtualizerOptions,
  windowScroll,
} from '@tanstack/react-virtual'

type Options = VirtualizerOptions<Element, Element, string>
export type RowOptions = Pick<Options, 'count' | 'estimateSize' | 'gap' | 'getItemKey' | 'overscan'>

const offsetOf = (scroller: Element | null) => (scroller ? scroller.scrollTop : window.scrollY)

/** The functions for what scrolls the rows: the page, or the dialog that they are in. */
function scrollingOf(scroller: Element | null): Omit<Options, keyof RowOptions> {
  if (scroller) {
    return {
      getScrollElement: () => scroller,
      initialOffset: () => offsetOf(scroller),
      observeElementRect,
      observeElementOffset,
      scrollToFn: elementScroll,
    }
  }
  const scrolling = {
    getScrollElement: () => window,
    initialOffset: () => offsetOf(null),
    observeElementRect: observeWindowRect,
    observeElementOffset: observeWindowOffset,
    scrollToFn: windowScroll,
  }
  // Both work alike; only their types differ.
  return scrolling as unknown as ReturnType<typeof scrollingOf>
}

const topOf = (frame: HTMLElement, scroller: Element | null) =>
  scroller
    ? frame.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop
    : frame.offsetTop

/** The heights of the rows drawn already: with guessed ones, the rows on screen would move. */
const drawnRows = (frame: HTMLElement, { getItemKey }: RowOptions) =>
  Array.from(frame.firstElementChild?.children ?? [], (row, index) => {
    const size = Math.round(row.getBoundingClientRect().height)
    // The positions follow from the heights.
    return { key: getItemKey?.(index) ?? '', index, size, start: 0, end: size, lane: 0 }
  })

/** Tells which rows of a list are near the screen, and calls `onChange` when these change. */
export function openRowWindow(frame: HTMLElement, onChange: () => void) {
  const scroller = frame.closest('[data-scroller]')
  const scrolling = scrollingOf(scroller)
  let list: Virtualizer<Element, Element, string> | undefined
  return {
    /** The rows near the screen. `_change` counts the changes: no memoised answer is used again. */
    look(rows: RowOptions, _change: number) {
      const top = topOf(frame, scroller)
      const options = {
        ...scrolling,
        ...rows,
        scrollMargin: top,
        onChange,
        // A reader far down may be about to press something: a new row above doesn't move it.
        anchorTo: offsetOf(scroller) > top ? ('end' as const) : ('start' as const),
        scrollEndThreshold: -Infinity,
      }
      if (list) list.setOptions(options)
      else {
        const initialMeasurementsCache = drawnRows(frame, rows)
        list = new Virtualizer({ ...options, initialMeasurementsCache })
      }
      return { rows: list.getVirtualItems(), heightPx: list.getTotalSize(), top }
    },
    /** To be called once the rows are drawn. */
    follow: () => list?._willUpdate(),
    measure: (row: Element | null) => list?.measureElement(row),
    close: () => list?._didMount()(),
  }
}

export type RowWindow = ReturnType<typeof openRowWindow>
