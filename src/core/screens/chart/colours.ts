export type ChartColour = 'accent' | 'good' | 'bad' | 'fire' | 'coin'

/** Neighbouring colours differ clearly, and each stands out on the panels of both themes. */
const PALETTE = [
  '#4f9fe8',
  '#b97bc4',
  '#d9923f',
  '#d76f84',
  '#8fae4f',
  '#35b0a4',
  '#8583e6',
  '#c9694a',
  '#b5a04a',
  '#7f93ad',
]

export const paletteColour = (index: number): string => PALETTE[index % PALETTE.length]!

/** A series' colour as CSS: its own, the accent for the first, else the palette's. */
export function seriesColour(colour: ChartColour | undefined, index: number): string {
  return colour || index === 0 ? `var(--color-${colour ?? 'accent'})` : paletteColour(index)
}

/**
 * Resolves a colour of the theme to its value at this element: a canvas doesn't know CSS variables.
 */
export type Paint = (colour: string) => string

export function paintAt(element: Element): Paint {
  const style = getComputedStyle(element)
  return (colour) => colour.replace(/var\((.+)\)/, (_, name) => style.getPropertyValue(name).trim())
}
