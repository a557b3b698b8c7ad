import { publicOrigin } from '@/core/links/links'
import { safeHref } from '@/core/links/sitePaths'

/** The link to a document, from a full address or a path of this site. */
export function resolveDocumentUrl(url: string | null | undefined): string | undefined {
  const address = url?.trim()
  if (!address) return undefined
  if (/^https?:\/\//i.test(address)) return safeHref(address)
  const path = safeHref(address.startsWith('/') ? address : `/${address}`)
  return path && publicOrigin() + path
}
