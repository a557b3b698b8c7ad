/*
 * Paper sizes and margins, with the values used where a template gives none. Any format other than
 * A4, in upper or lower case, is measured as letter.
 */
import type { DocumentPdfLayout, DocumentTemplate } from './records'

/** In points: 72 are an inch. */
export const pageSizeOf = (format: string | undefined) =>
  format?.toLowerCase() === 'a4' ? { width: 595, height: 842 } : { width: 612, height: 792 }

export const DEFAULT_MARGINS = {
  margin_top_mm: 20,
  margin_bottom_mm: 20,
  margin_left_mm: 15,
  margin_right_mm: 15,
}
export type Margin = keyof typeof DEFAULT_MARGINS

/**
 * Builds a record with the same four keys as the defaults; the cast restores the key types that
 * `Object.fromEntries` loses.
 */
export const eachMargin = <Value>(valueOf: (margin: Margin) => Value) =>
  Object.fromEntries(
    Object.keys(DEFAULT_MARGINS).map((margin) => [margin, valueOf(margin as Margin)]),
  ) as Record<Margin, Value>

/** How a template prints, with defaults for missing values. */
export function layoutOf(template: DocumentTemplate | undefined): DocumentPdfLayout {
  const stored = template?.metadata?.pdf_layout ?? {}
  // A stored margin of 0 is kept, as just the type is tested, while an empty format becomes
  // letter.
  return {
    page_format: stored.page_format || 'letter',
    ...eachMargin((margin) =>
      typeof stored[margin] === 'number' ? stored[margin] : DEFAULT_MARGINS[margin],
    ),
  }
}
