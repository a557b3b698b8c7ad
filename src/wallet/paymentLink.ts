import { isNativeShell } from '@/core/environment'
import { sitePath } from '@/core/links/sitePaths'
import { parseUrl } from '@/core/parseUrl'
import { PRODUCT_HOST_WORD } from '@/core/settings'
import { WALLET_ADDRESS_LENGTH } from './send/transfer'

const pageOrigin = () => (typeof window === 'undefined' ? '' : window.location.origin)

/** A typed or scanned link as an address. A bare path belongs to this site. */
export const readLink = (text: string, origin = pageOrigin()): URL | null => parseUrl(text, origin)

/** Whether a text is a wallet's address, as the code of "Recibir Fuegos" holds it. */
export const isWalletAddress = (text: string): boolean =>
  text.length === WALLET_ADDRESS_LENGTH && /^[\w-]+$/.test(text)

/** Whether a text is meant as a link: otherwise any word counts as a path of this site. */
export const looksLikeLink = (text: string): boolean =>
  /^(https?:\/\/|\/|(store|transport)\/|\d{6}$)/i.test(text)

/** The six digits of a short link, on any host. */
export const shortCodeOf = ({ pathname }: URL): string | null =>
  /^\/(\d{6})$/.exec(pathname)?.[1] ?? null

/** Where a link opens: a path inside the application, or another site. */
export type Destination = { path: string } | { url: string }

export function destinationOf(
  address: URL,
  page = { origin: pageOrigin(), isNativeShell },
): Destination | null {
  const { hostname, protocol, pathname, search, hash } = address
  const isWebLink = protocol === 'http:' || protocol === 'https:'
  if (
    address.origin === page.origin ||
    (isWebLink && page.isNativeShell && hostname.includes(PRODUCT_HOST_WORD))
  ) {
    // Older invitations use the registration's former path.
    const current = pathname.replace(/^\/register\/?$/, '/registerqor23')
    const path = sitePath(current + search + hash, page.origin)
    return path === null ? null : { path }
  }
  return isWebLink ? { url: address.href } : null
}

/**
 * The link in a scanned or pasted text. Chats copy the words around it, too, and some printed
 * codes hold the payment's id apart: "Pagar https://…/store/cafe/qr ab12-cd34-ef56-7890".
 */
export function linkInText(whole: string): string {
  const text = whole.trim()
  const pieces = text.split(/\s+/)
  const link = pieces.find((piece) => /^https?:\/\//.test(piece))
  if (pieces.length < 2 || !link) return text
  const id = pieces.find((piece) => /[\da-f-]{16,}/i.test(piece))
  const address = parseUrl(link)
  if (!id || !address || link.endsWith(id)) return link
  address.pathname = `${address.pathname.replace(/\/$/, '')}/${id}`
  return address.href
}

/** A link's name in a list: its store, path and query. */
export function linkLabel(url: string): string {
  const address = parseUrl(url)
  if (!address) return url
  const { pathname, search } = address
  const slug = /\/store\/([^/]+)/.exec(pathname)?.[1]
  return `${slug ? `Tienda: ${slug} · ` : ''}${pathname}${search}`
}
