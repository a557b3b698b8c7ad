import { parseUrl } from '@/core/parseUrl'

const pageOrigin = () => (typeof window === 'undefined' ? '' : window.location.origin)

/**
 * A return path, if it stays on this site; else null. Browsers read "/\t/evil.com" as another site,
 * so the text alone can't tell: the browser itself reads the address.
 */
export function sitePath(text: string | null | undefined, origin = pageOrigin()): string | null {
  if (!text || !/^\/(?![/\\])/.test(text)) return null
  return parseUrl(text, origin)?.origin === origin ? text : null
}

/** The first link in a text. */
export const linkIn = (text: string): string | undefined => /https?:\/\/\S+/i.exec(text)?.[0]

/**
 * An address from a user or the back end, if it is safe to open: http(s), or a path of this site.
 */
export function safeHref(text: string | null | undefined): string | undefined {
  const trimmed = text?.trim()
  if (!trimmed) return undefined
  if (/^https?:\/\//i.test(trimmed) && parseUrl(trimmed)) return trimmed
  return sitePath(trimmed) ?? undefined
}
