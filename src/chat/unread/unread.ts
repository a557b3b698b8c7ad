import { useEffect, useSyncExternalStore } from 'react'
import { privateDraft } from '@/core/session/privateDraft'
import type { WireId } from '@/core/wire'

/** The user's part in a conversation with a store. */
export type Side = 'customer' | 'staff'

/** One conversation, as the user takes part in it. A customer has only one with each store. */
export type Talk = { storeId: string; storeSlug?: string } & (
  | { side: 'customer' }
  | { side: 'staff'; conversationId: WireId }
)

/** `wasAnnounced`: the store's chat has been opened since, so the chat button calls no longer. */
export type Unread = Talk & { wasAnnounced: boolean }

const keyOf = (talk: Talk) =>
  talk.side === 'staff' ? `staff:${talk.conversationId}` : `customer:${talk.storeId}`

// Outside React: the button, the chat and a dashboard's own inbox lie far apart in the tree.
let unread: Unread[] = []
const onScreen: string[] = []
/** The time of each conversation's newest message that the user has seen or been told of. */
const knownUntil = new Map<string, number>()
/** Of the stores that the user talks to as a customer, by their ids; the latest comes last. */
const storeSlugs = new Map<string, string>()
const listeners = new Set<() => void>()

/** What outlasts the page: whoever comes back must hear what was written meanwhile. */
interface Kept {
  /** When the last visit began. */
  visit: number
  unread: Unread[]
  known: [talk: string, until: number][]
  stores: [id: string, slug: string][]
}
const keptOf = () => privateDraft<Kept>('store-messages')
const TWO_DAYS = 48 * 3_600_000
/** Each visit begins by reading the talks with all of them. */
const STORES_KEPT = 10

let kept: ReturnType<typeof keptOf> | null = null
let visit = 0
/**
 * What is older is no news. The last visit counts in full: its end may have had no signal, and a
 * phone's clock may be wrong.
 */
let newsSince = Infinity

function keep(): void {
  kept?.write({
    visit,
    unread,
    known: [...knownUntil].filter(([, until]) => until > newsSince),
    stores: [...storeSlugs].slice(-STORES_KEPT),
  })
}

/** Goes on where the user's last visit ended. */
export function recallUnread(): void {
  kept = keptOf()
  const last = kept.read()
  visit = Date.now()
  newsSince = (last?.visit ?? visit) - TWO_DAYS
  for (const [talk, until] of last?.known ?? []) {
    knownUntil.set(talk, Math.max(until, knownUntil.get(talk) ?? 0))
  }
  for (const [id, slug] of last?.stores ?? []) storeSlugs.set(id, slug)
  setUnread((last?.unread ?? []).filter((talk) => !onScreen.includes(keyOf(talk))))
}

function tellAll(): void {
  keep()
  for (const listener of listeners) listener()
}

function setUnread(next: Unread[]): void {
  unread = next
  tellAll()
}

export const knownStores = () => [...storeSlugs]
export const slugOfStore = (storeId: string) => storeSlugs.get(storeId)
export function noteStore(storeId: string, slug: string): void {
  storeSlugs.delete(storeId)
  storeSlugs.set(storeId, slug)
  tellAll()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The conversations with messages that the user hasn't seen, the latest first. */
export const useUnread = () => useSyncExternalStore(subscribe, () => unread)

/** The store to which the user has talked last, as its customer. */
export const useLatestStore = () =>
  useSyncExternalStore(subscribe, () => [...storeSlugs.values()].at(-1))

/** The customers of a store whom the user hasn't read. */
export const waitingAt = (storeId: string) =>
  unread.flatMap((talk) => (talk.side === 'staff' && talk.storeId === storeId ? [talk] : []))

const without = (talk: Talk) => unread.filter((one) => keyOf(one) !== keyOf(talk))

function know(talk: Talk, writtenAt: string | null | undefined): void {
  const time = Date.parse(writtenAt ?? '')
  if (!(time > (knownUntil.get(keyOf(talk)) ?? 0))) return
  knownUntil.set(keyOf(talk), time)
  keep()
}

/** Whether the user may not have heard of a message. */
export const isNews = (talk: Talk, writtenAt: string | null | undefined) =>
  Date.parse(writtenAt ?? '') > Math.max(newsSince, knownUntil.get(keyOf(talk)) ?? 0)

/** The other side has written. That is news unless the conversation is on screen. */
export function noteMessage(talk: Talk, writtenAt: string | null | undefined): void {
  know(talk, writtenAt)
  if (onScreen.includes(keyOf(talk))) return
  setUnread([{ ...talk, wasAnnounced: false }, ...without(talk)])
}

/** Nothing in the conversation waits any longer: it was read, answered or closed. */
export function noteSettled(talk: Talk, writtenAt?: string | null): void {
  know(talk, writtenAt)
  const rest = without(talk)
  if (rest.length < unread.length) setUnread(rest)
}

/** A store's chat was opened. News of a store that can't be opened is let go along with it. */
export function noteAnnounced(storeSlug: string | undefined): void {
  setUnread(
    unread
      .filter((one) => one.storeSlug)
      .map((one) => (one.storeSlug === storeSlug ? { ...one, wasAnnounced: true } : one)),
  )
}

/** Its user has left; what is kept for them stays. */
export function forgetUnread(): void {
  kept = null
  knownUntil.clear()
  storeSlugs.clear()
  setUnread([])
}

/** Says that a conversation is on screen, with the other side's messages up to `newestAt`. */
export function useOnScreen(talk: Talk, newestAt: string | undefined): void {
  const described = JSON.stringify(talk)
  useEffect(() => {
    const shown = JSON.parse(described) as Talk
    if (shown.side === 'customer' && shown.storeSlug) {
      noteStore(shown.storeId, shown.storeSlug)
    }
    onScreen.push(keyOf(shown))
    noteSettled(shown, newestAt)
    return () => void onScreen.splice(onScreen.indexOf(keyOf(shown)), 1)
  }, [described, newestAt])
}
