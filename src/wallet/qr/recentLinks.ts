/*
 * Keeps a short history of opened payment links in storage, with a separate key for each user id.
 * Recording a link reads the list, changes it and writes it back whole.
 */
import { rowsOf, or, readKept, record, asText } from '@/core/kept'
import { writeStored } from '@/core/storage'

export interface RecentLink {
  url: string
  openedAt: string
}

export const recentLink = record<RecentLink>({ url: asText, openedAt: or(asText, '') })
const MAX_LINKS = 5
const keyOf = (userId: string) => `qr_payment_links_history_${userId}`

/** The payment links that the user opened last, newest first. */
export function readRecentLinks(userId: string): RecentLink[] {
  return readKept(keyOf(userId), rowsOf(recentLink)) ?? []
}

export function recordLink(userId: string, url: string): void {
  // A link opened again leaves its old place first, so it moves to the front and isn't listed
  // twice.
  const others = readRecentLinks(userId).filter((link) => link.url !== url)
  const opened = { url, openedAt: new Date().toISOString() }
  writeStored(keyOf(userId), [opened, ...others].slice(0, MAX_LINKS))
}
