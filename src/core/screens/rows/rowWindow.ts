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

/** What scrolls the rows: the page, or the dialog that they stand in. */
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
  // It works alike, but its types tell the two apart.
  return scrolling as unknown as ReturnType<typeof scrollingOf>
}

const topOf = (frame: HTMLElement, scroller: Element | null) =>
  scroller
    ? frame.getBoundingClientRect().top - scroller.getBoundingClientRect().top + scroller.scrollTop
    : frame.offsetTop

/** Rows that are drawn already, as high as they are: by a guess, what their reader sees would move. */
const drawnRows = (frame: HTMLElement, { getItemKey }: RowOptions) =>
  Array.from(frame.firstElementChild?.children ?? [], (row, index) => {
    const size = Math.round(row.getBoundingClientRect().height)
    // Where each one stands follows from their sizes.
    return { key: getItemKey?.(index) ?? '', index, size, start: 0, end: size, lane: 0 }
  })

/** Tells which rows of a list are near the screen, and calls `onChange` when they are others. */
export function openRowWindow(frame: HTMLElement, onChange: () => void) {
  const scroller = frame.closest('[data-scroller]')
  const scrolling = scrollingOf(scroller)
  let list: Virtualizer<Element, Element, string> | undefined
  return {
    /** The rows as they stand now. `_change` is how often they changed: what was told before is old. */
    look(rows: RowOptions, _change: number) {
      const top = topOf(frame, scroller)
      const options = {
        ...scrolling,
        ...rows,
        scrollMargin: top,
        onChange,
        // Whoever reads far down may be about to press there: a row that comes above moves nothing.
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
    /** Once the rows are drawn. */
    follow: () => list?._willUpdate(),
    measure: (row: Element | null) => list?.measureElement(row),
    close: () => list?._didMount()(),
  }
}

export type RowWindow = ReturnType<typeof openRowWindow>
