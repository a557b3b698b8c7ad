import { useEffect, useSyncExternalStore } from 'react'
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
/** Of the stores that the user talks to as a customer, by their ids. */
export const storeSlugs = new Map<string, string>()
const listeners = new Set<() => void>()

function setUnread(next: Unread[]): void {
  unread = next
  for (const listener of listeners) listener()
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** The conversations with messages that the user hasn't seen, the latest first. */
export const useUnread = () => useSyncExternalStore(subscribe, () => unread)

const without = (talk: Talk) => unread.filter((one) => keyOf(one) !== keyOf(talk))

function know(talk: Talk, writtenAt: string | null | undefined): void {
  const time = Date.parse(writtenAt ?? '')
  if (time > (knownUntil.get(keyOf(talk)) ?? 0)) knownUntil.set(keyOf(talk), time)
}

export const isKnown = (talk: Talk, writtenAt: string) =>
  Date.parse(writtenAt) <= (knownUntil.get(keyOf(talk)) ?? 0)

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

export function forgetUnread(): void {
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
      storeSlugs.set(shown.storeId, shown.storeSlug)
    }
    onScreen.push(keyOf(shown))
    noteSettled(shown, newestAt)
    return () => void onScreen.splice(onScreen.indexOf(keyOf(shown)), 1)
  }, [described, newestAt])
}
