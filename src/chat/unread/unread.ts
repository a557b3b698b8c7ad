import { useEffect, useSyncExternalStore } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { asId, rowsOf, asNumber, oneOf, or, record, asText } from '@/core/kept'
import { lookNowAndThen } from '@/core/net/polling'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'
import { createListeners } from '@/ui/listeners'

/** The user's part in a conversation with a store. */
export type Side = 'customer' | 'staff'

/** One conversation, as the user takes part in it. A customer has only one with each store. */
export type Talk = { storeId: string; storeSlug?: string } & (
  | { side: 'customer' }
  | { side: 'staff'; conversationId: WireId }
)

/** `wasAnnounced`: the store's chat has been opened in this visit, so the chat button calls no longer. */
export type Unread = Talk & { wasAnnounced: boolean }

const keyOf = (talk: Talk) =>
  talk.side === 'staff' ? `staff:${talk.conversationId}` : `customer:${talk.storeId}`

/** What one user has heard of their talks with stores. It outlasts the page, in which none may be open. */
interface Heard {
  /** When this visit began. */
  visit: number
  /**
   * What is older is no news. The last visit counts in full: its end may have had no signal, and a
   * phone's clock may be wrong.
   */
  newsSince: number
  /** The conversations with messages that the user hasn't seen, the latest first. */
  unread: Unread[]
  /** The time of each conversation's newest message that the user has seen or been told of. */
  known: [talk: string, until: number][]
  /** The stores that the user talks to as a customer, and when they last did; the latest comes last. */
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
const keptHeard = record<Heard>({
  visit: or(asNumber, 0),
  newsSince: or(asNumber, 0),
  unread: or(rowsOf(keptUnread), []),
  known: or(rowsOf(keptKnown), []),
  stores: or(rowsOf(keptStore), []),
})

const TWO_DAYS = 48 * 3_600_000
const WEEK = 7 * 24 * 3_600_000
/** Whoever needs a spare part asks twenty for it, and the first one may have it. */
const STORES_KEPT = 40
const ALWAYS_READ = 10
const NOBODYS: Heard = { visit: 0, newsSince: Infinity, unread: [], known: [], stores: [] }

// Outside React: the button, the chat and a dashboard's own inbox lie far apart in the tree.
let heard = NOBODYS
let keep: (heard: Heard) => void = () => {}
const { watch, tell } = createListeners()
/** Conversations that are being read right now, whoever reads them. */
const onScreen: string[] = []

function change(changes: Partial<Heard>): void {
  heard = { ...heard, ...changes }
  keep(heard)
  tell()
}

/** Goes on where the user's last visit ended, until what it returns is called: they have left. */
export function openUnread(): () => void {
  const draft = privateDraft('left:store-messages', keptHeard)
  const last = draft.read()
  const visit = backendNow()
  // It may have been noted by a clock that was days ahead.
  const newsSince = Math.min(last?.visit ?? visit, visit) - TWO_DAYS
  keep = (now) => draft.write(now)
  change({
    ...last,
    visit,
    newsSince,
    // Whoever only saw the list of chats last time still has these to read.
    unread: (last?.unread ?? [])
      .filter((talk) => !onScreen.includes(keyOf(talk)))
      .map((talk) => ({ ...talk, wasAnnounced: false })),
    known: last?.known.filter(([, until]) => until > newsSince) ?? [],
  })
  // What is read in one tab would go on calling in the others, and with the next visit in all of them.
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

/** Each visit begins by reading the talks with these. */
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

/** The store to which the user has talked last, as its customer. */
export const useLatestStore = () => useSyncExternalStore(watch, () => heard.stores.at(-1)?.[1])

/** The customers of a store whom the user hasn't read. */
export const waitingAt = (storeId: string) =>
  heard.unread.flatMap((talk) => (talk.side === 'staff' && talk.storeId === storeId ? [talk] : []))

const without = (talk: Talk) => heard.unread.filter((one) => keyOf(one) !== keyOf(talk))

const knownUntil = (talk: Talk) => heard.known.find(([key]) => key === keyOf(talk))?.[1] ?? 0

function know(talk: Talk, writtenAt: string | null | undefined): void {
  const until = Date.parse(writtenAt ?? '')
  if (!(until > knownUntil(talk))) return
  change({ known: [...heard.known.filter(([key]) => key !== keyOf(talk)), [keyOf(talk), until]] })
}

/** A chat that was opened without a line has shown nothing of the answer that called to it. */
const wasOpenedInVain = (talk: Talk) =>
  heard.unread.some(
    (one) => one.side === 'customer' && one.wasAnnounced && keyOf(one) === keyOf(talk),
  )

/** Whether the user may not have heard of a message. */
export const isNews = (talk: Talk, writtenAt: string | null | undefined) =>
  Date.parse(writtenAt ?? '') > Math.max(heard.newsSince, knownUntil(talk)) || wasOpenedInVain(talk)

/**
 * The other side has written. That is news unless the conversation is on screen, and the screen isn't in a
 * pocket: the phone may drop the page there.
 */
export function noteMessage(talk: Talk, writtenAt: string | null | undefined): void {
  know(talk, writtenAt)
  if (onScreen.includes(keyOf(talk)) && !document.hidden) return
  change({ unread: [{ ...talk, wasAnnounced: false }, ...without(talk)] })
}

/** Nothing in the conversation waits any longer: it was read, answered or closed. */
export function noteSettled(talk: Talk, writtenAt?: string | null): void {
  know(talk, writtenAt)
  const unread = without(talk)
  if (unread.length < heard.unread.length) change({ unread })
}

/** Nobody hears any longer of the customers of a store that they have left. */
export function noteWorkplaces(storeIds: string[]): void {
  const unread = heard.unread.filter(
    (one) => one.side === 'customer' || storeIds.includes(one.storeId),
  )
  if (unread.length < heard.unread.length) change({ unread })
}

/** A store's chat was opened. News of a store that can't be opened is let go along with it. */
export function noteAnnounced(storeSlug: string | undefined): void {
  change({
    unread: heard.unread
      .filter((one) => one.storeSlug)
      .map((one) => (one.storeSlug === storeSlug ? { ...one, wasAnnounced: true } : one)),
  })
}

/** Says that a conversation is on screen, if any, with the other side's messages up to `newestAt`. */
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
