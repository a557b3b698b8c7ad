const SHOWN = 5

/** The pages that get a button. The current one is in the middle, except near an end. */
export function pageWindow(page: number, pages: number): number[] {
  const first = Math.max(1, Math.min(page - 2, pages - SHOWN + 1))
  return Array.from({ length: Math.min(SHOWN, pages) }, (_, place) => first + place)
}
