import { parseUrl } from '@/core/parseUrl'

const pageOrigin = () => (typeof window === 'undefined' ? '' : window.location.origin)

/**
 * A return path that stays on this site, else null. Browsers drop tabs and line breaks and read
 * "\" as "/", so the text alone can't tell where "/\t/evil.com" leads: the browser's own reading
 * of the address must agree.
 */
export function sitePath(text: string | null | undefined, origin = pageOrigin()): string | null {
  if (!text || !/^\/(?![/\\])/.test(text)) return null
  return parseUrl(text, origin)?.origin === origin ? text : null
}

/** The link that stands in a text, as among the words of an address. */
export const linkIn = (text: string): string | undefined => /https?:\/\/\S+/i.exec(text)?.[0]

/** An address that came from a user or the back end, when it may be opened: http(s) or this site. */
export function safeHref(text: string | null | undefined): string | undefined {
  const trimmed = text?.trim()
  if (!trimmed) return undefined
  if (/^https?:\/\//i.test(trimmed) && parseUrl(trimmed)) return trimmed
  return sitePath(trimmed) ?? undefined
}
