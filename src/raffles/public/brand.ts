import { BRAND_COLOURS } from '../constants'

/**
 * The page's background in each theme, and the two colours that text on a company's colour may
 * have.
 */
const PAGE = { light: '#f1f6fc', dark: '#0b0e14' }
const TEXTS = ['#ffffff', '#060a12']
/** Enough for large, bold text, the only kind on a company's colour. */
const LEAST_CONTRAST = 3

function luminance(colour: string): number {
  const channel = (at: number) => {
    const value = Number.parseInt(colour.slice(at, at + 2), 16) / 255
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4
  }
  return 0.2126 * channel(1) + 0.7152 * channel(3) + 0.0722 * channel(5)
}

function contrast(one: string, other: string): number {
  const [a, b] = [luminance(one) + 0.05, luminance(other) + 0.05]
  return Math.max(a / b, b / a)
}

/**
 * The styles that a company's two colours give its page. The colours come from outside and go into
 * CSS, so they are checked.
 */
export function brandOf(company?: Partial<typeof BRAND_COLOURS> | null) {
  const colourOf = (name: keyof typeof BRAND_COLOURS) => {
    const colour = company?.[name] ?? ''
    return /^#[\da-f]{6}$/i.test(colour) ? colour : BRAND_COLOURS[name]
  }
  const [from, to] = [colourOf('primaryColor'), colourOf('secondaryColor')]
  const nameOn = (page: string) =>
    contrast(from, page) >= LEAST_CONTRAST ? from : 'var(--color-ink)'
  const onBoth = (text: string) => Math.min(contrast(text, from), contrast(text, to))
  const text = TEXTS.toSorted((one, other) => onBoth(other) - onBoth(one))[0]!
  return {
    page: company ? { background: `linear-gradient(135deg, ${from}15, ${to}15)` } : undefined,
    name: { color: `light-dark(${nameOn(PAGE.light)}, ${nameOn(PAGE.dark)})` },
    bar: `linear-gradient(to right, ${from}, ${to})`,
    /** None when neither text colour is readable along the whole gradient. */
    button:
      onBoth(text) >= LEAST_CONTRAST
        ? { background: `linear-gradient(135deg, ${from}, ${to})`, color: text }
        : undefined,
  }
}
