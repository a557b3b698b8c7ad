import { useEffect, useSyncExternalStore } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { asId, rowsOf, asNumber, oneOf, or, record, asText } from '@/core/kept'
import { lookNowAndThen } from '@/core/net/polling'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { createListeners } from '@/ui/listeners'

/** The user's part in a conversation with a store. */
export type Side = 'customer' | 'staff'

/** One conversation, with the user's side in it. A customer has only one with each store. */
export type Talk = { storeId: string; storeSlug?: string } & (
  | { side: 'customer' }
  | { side: 'staff'; conversationId: WireId }
)

/** `wasAnnounced`: the store's chat was opened in this visit, so the chat button no longer calls for it. */
export type Unread = Talk & { wasAnnounced: boolean }

const keyOf = (talk: Talk) =>
  talk.side === 'staff' ? `staff:${talk.conversationId}` : `customer:${talk.storeId}`

/** What a user knows of their conversations with stores. It is kept on the device. */
interface Heard {
  /** When this visit began. */
  visit: number
  /**
   * Older messages are no news. This lies two days before the last visit, which may have ended
   * offline, or with a wrong clock.
   */
  newsSince: number
  /** The conversations with unread messages, the latest first. */
  unread: Unread[]
  /** The time of each conversation's newest message that the user has seen or been told of. */
  known: [talk: string, until: number][]
  /** The stores that the user has written to as a customer, with the last time. The latest is at the end. */
  stores: [id: string, slug: string, lastAt?: number][]
}

const keptTalk = { storeId: asText, wasAnnounced: (kept: unknown) => kept === true }
const keptAsCustomer = record<Extract<Unread, { side: 'customer' }>>({
  ...keptTalk,
  side: oneOf('customer'),
})
const keptAsStaff = record<Extract<Unread, { side: 'staff' }>>({
  ...keptTalk,
  side: oneOf('staff'),
  conversationId: asId,
})
const keptUnread = (kept: unknown): Unread => or(keptAsStaff, null)(kept) ?? keptAsCustomer(kept)
const keptKnown = (kept: unknown): Heard['known'][number] => {
  const [name, until] = rowsOf((one) => one)(kept)
  return [asText(name), asNumber(until)]
}
const keptStore = (kept: unknown): Heard['stores'][number] => {
  const [id, slug, lastAt] = rowsOf((one) => one)(kept)
  return [asText(id), asText(slug), or(asNumber, undefined)(lastAt)]
}
export const keptHeard = record<Heard>({
  visit: or(asNumber, 0),
  newsSince: or(asNumber, 0),
  unread: or(rowsOf(keptUnread), []),
  known: or(rowsOf(keptKnown), []),
  stores: or(rowsOf(keptStore), []),
})

const TWO_DAYS = 48 * 3_600_000
const WEEK = 7 * 24 * 3_600_000
/** A buyer may ask twenty stores for a spare part, and any of them may have it. */
const STORES_KEPT = 40
const ALWAYS_READ = 10
const NOBODYS: Heard = { visit: 0, newsSince: Infinity, unread: [], known: [], stores: [] }

// Outside React, because the button, the chat and a dashboard's inbox lie far apart in the tree.
let heard = NOBODYS
let keep: (heard: Heard) => void = () => {}
const { watch, tell } = createListeners()
/** The conversations that are being read right now. */
const onScreen: string[] = []

function change(changes: Partial<Heard>): void {
  heard = { ...heard, ...changes }
  keep(heard)
  tell()
}

/** Goes on where the user's last visit ended. The returned function stops that when they sign out. */
export function openUnread(): () => void {
  const draft = privateDraft('left:store-messages', keptHeard)
  const last = draft.read()
  const visit = backendNow()
  // The last visit may have been noted by a clock that was days ahead.
  const newsSince = Math.min(last?.visit ?? visit, visit) - TWO_DAYS
  keep = (now) => draft.write(now)
  change({
    ...last,
    visit,
    newsSince,
    // Unread conversations call again in each visit: the last one may only have shown the list of chats.
    unread: (last?.unread ?? [])
      .filter((talk) => !onScreen.includes(keyOf(talk)))
      .map((talk) => ({ ...talk, wasAnnounced: false })),
    known: last?.known.filter(([, until]) => until > newsSince) ?? [],
  })
  // Follows the other tabs: what is read in one must not go on calling in the others.
  const stop = draft.follow(({ unread, ...theirs }) =>
    change({
      ...theirs,
      unread: unread.filter((talk) => document.hidden || !onScreen.includes(keyOf(talk))),
    }),
  )
  return () => {
    stop()
    keep = () => {}
    change(NOBODYS)
  }
}

/** The stores whose conversations are read at the beginning of each visit. */
export const knownStores = () =>
  heard.stores.filter(
    ([, , lastAt = 0], place, { length }) =>
      place >= length - ALWAYS_READ || lastAt > heard.visit - WEEK,
  )
export const slugOfStore = (storeId: string) => heard.stores.find(([id]) => id === storeId)?.[1]
export const noteStore = (storeId: string, slug: string): void =>
  change({
    stores: [
      ...heard.stores.filter(([id]) => id !== storeId),
      [storeId, slug, backendNow()] satisfies Heard['stores'][number],
    ].slice(-STORES_KEPT),
  })

export const useUnread = () => useSyncExternalStore(watch, () => heard.unread)

/** The store that the user has written to last, as its customer. */
export const useLatestStore = () => useSyncExternalStore(watch, () => heard.stores.at(-1)?.[1])

/** A store's conversations that the user hasn't read. */
export const waitingAt = (storeId: string) =>
  heard.unread.flatMap((talk) => (talk.side === 'staff' && talk.storeId === storeId ? [talk] : []))

const without = (talk: Talk) => heard.unread.filter((one) => keyOf(one) !== keyOf(talk))

const knownUntil = (talk: Talk) => heard.known.find(([key]) => key === keyOf(talk))?.[1] ?? 0

function know(talk: Talk, writtenAt: string | null | undefined): void {
  const until = Date.parse(writtenAt ?? '')
  if (!(until > knownUntil(talk))) return
  change({ known: [...heard.known.filter(([key]) => key !== keyOf(talk)), [keyOf(talk), until]] })
}

/** Whether the chat was opened for an answer but has shown nothing, as without a connection. */
const wasOpenedInVain = (talk: Talk) =>
  heard.unread.some(
    (one) => one.side === 'customer' && one.wasAnnounced && keyOf(one) === keyOf(talk),
  )

/** Whether the user may not know of a message yet. */
export const isNews = (talk: Talk, writtenAt: string | null | undefined) =>
  Date.parse(writtenAt ?? '') > Math.max(heard.newsSince, knownUntil(talk)) || wasOpenedInVain(talk)

/**
 * Notes a message from the other side. It counts as read only if its conversation is on a
 * visible screen: a phone may drop a hidden page.
 */
export function noteMessage(talk: Talk, writtenAt: string | null | undefined): void {
  know(talk, writtenAt)
  if (onScreen.includes(keyOf(talk)) && !document.hidden) return
  change({ unread: [{ ...talk, wasAnnounced: false }, ...without(talk)] })
}

/** Notes that nothing in the conversation is waiting any more: it was read, answered or closed. */
export function noteSettled(talk: Talk, writtenAt?: string | null): void {
  know(talk, writtenAt)
  const unread = without(talk)
  if (unread.length < heard.unread.length) change({ unread })
}

/** Removes unread messages from customers of stores that the user no longer works for. */
export function noteWorkplaces(storeIds: string[]): void {
  const unread = heard.unread.filter(
    (one) => one.side === 'customer' || storeIds.includes(one.storeId),
  )
  if (unread.length < heard.unread.length) change({ unread })
}

/**
 * Notes that a store's chat was opened. Unread messages of stores without a slug are dropped,
 * because their chat can't be opened.
 */
export function noteAnnounced(storeSlug: string | undefined): void {
  change({
    unread: heard.unread
      .filter((one) => one.storeSlug)
      .map((one) => (one.storeSlug === storeSlug ? { ...one, wasAnnounced: true } : one)),
  })
}

/** Notes that a conversation is on the screen, with the other side's messages up to `newestAt`. */
export function useOnScreen(talk: Talk | null, newestAt: string | undefined): void {
  const described = JSON.stringify(talk)
  useEffect(() => {
    const shown = JSON.parse(described) as Talk | null
    if (!shown) return
    if (shown.side === 'customer' && shown.storeSlug) {
      noteStore(shown.storeId, shown.storeSlug)
    }
    const settle = () => {
      if (!document.hidden) noteSettled(shown, newestAt)
    }
    onScreen.push(keyOf(shown))
    settle()
    const stop = lookNowAndThen(settle)
    return () => {
      stop()
      onScreen.splice(onScreen.indexOf(keyOf(shown)), 1)
    }
  }, [described, newestAt])
}
