const SHOWN = 5

/** The indexes of the pages that get a button: the current one in the middle, but near an end. */
export function pageWindow(page: number, pages: number): number[] {
  const first = Math.max(0, Math.min(page - 2, pages - SHOWN))
  return Array.from({ length: Math.min(SHOWN, pages) }, (_, place) => first + place)
}
