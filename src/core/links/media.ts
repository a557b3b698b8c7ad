import { publicOrigin } from './links'

/** The address of a stored upload path; any other value as it came. */
export function mediaUrl<T>(value: T): T | string {
  if (typeof value !== 'string') return value
  const trimmed = value.trim()
  if (!trimmed) return value
  const path = trimmed.replaceAll('\\', '/')
  const lower = path.toLowerCase()
  if (/^(data|blob):/.test(lower) || /^https?:\/\//.test(lower)) return trimmed
  if (lower.startsWith('backend/uploads/')) return `${publicOrigin()}/${path.slice(8)}`
  if (lower.startsWith('/uploads/')) return publicOrigin() + path
  if (lower.startsWith('uploads/')) return `${publicOrigin()}/${path}`
  return path
}

/** `mediaUrl` with a version: an image replaced under its old name is fetched again. */
export function mediaUrlVersioned<T>(
  value: T,
  version: string | number | null | undefined,
): T | string {
  const url = mediaUrl(value)
  if (typeof url !== 'string' || /^(data|blob):/i.test(url) || !url.includes('/uploads/')) {
    return url
  }
  const mark = version === null || version === undefined ? '' : String(version).trim()
  return mark ? `${url}${url.includes('?') ? '&' : '?'}v=${encodeURIComponent(mark)}` : url
}
