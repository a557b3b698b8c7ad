import { readKept } from '@/core/kept'
import { lookNowAndThen } from '@/core/net/polling'
import { randomId } from '@/core/numbers'
import { readStored, storedKeys, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'
import { ATTEMPTS, attemptShape } from '../mayBeOpen'

/**
 * One try at something that must not happen twice. The browser keeps it until its outcome is
 * known, so that a closed dialog, a reload or another tab goes on with it and starts no second.
 */
export interface Attempt<Kept = unknown> {
  id: string
  /** What was asked for: something else is another operation. */
  identity: string
  /** What it takes to settle it; absent when the browser had no room for it. */
  kept?: Kept
  sentAt: number
  /** `failing`: sent again, it got an answer that tells nothing. `missing`: a read didn't find it. */
  state: 'sent' | 'unanswered' | 'failing' | 'refused' | 'missing' | 'done'
  /** An earlier sending got no answer, so its id outlasts a refusal. */
  mayExist?: boolean
  /** Only its owner ends it. */
  isLasting?: boolean
}

/** Whoever asks for the same again on another day wants a second one. */
const LIFETIME_MS = 12 * 3_600_000

const isCurrent = (attempt: Attempt | null): attempt is Attempt =>
  attempt !== null && (attempt.isLasting || Date.now() - attempt.sentAt < LIFETIME_MS)

/** An attempt holds what was typed, such as a cédula: none stays longer than it is of use. */
function eraseLapsedAttempts(): void {
  for (const key of storedKeys(ATTEMPTS)) {
    const attempt = readKept(key, attemptShape)
    writeStored(key, isCurrent(attempt) ? attempt : null)
  }
}
eraseLapsedAttempts()

/** Stands in where the browser stores nothing. */
const unstored = new Map<string, Attempt>()
/** The operations that this page is sending or looking up just now. */
const busy = new Set<string>()
const { watch, tell } = createListeners()

export function watchAttempts(listener: () => void): () => void {
  const leave = watch(listener)
  window.addEventListener('storage', listener)
  // A page that slept through the night wakes with an attempt that has lapsed.
  const stop = lookNowAndThen(listener)
  return () => {
    leave()
    window.removeEventListener('storage', listener)
    stop()
  }
}

export function readAttempt<Kept>(key: string): Attempt<Kept> | null {
  const attempt = unstored.get(key) ?? readKept(ATTEMPTS + key, attemptShape)
  return isCurrent(attempt) ? (attempt as Attempt<Kept>) : null
}

export function writeAttempt(key: string, attempt: Attempt | null): void {
  unstored.delete(key)
  if (!writeStored(ATTEMPTS + key, attempt) && attempt) {
    unstored.set(key, attempt)
    // A photo may not fit, but its id does.
    writeStored(ATTEMPTS + key, { ...attempt, kept: undefined })
  }
  tell()
}

/** The attempt whose outcome nobody knows yet. */
export function readOpenAttempt<Kept>(key: string) {
  const attempt = readAttempt<Kept>(key)
  const isOpen =
    attempt?.kept !== undefined && !['refused', 'missing', 'done'].includes(attempt.state)
  return isOpen ? (attempt as Attempt<Kept> & { kept: Kept }) : null
}

/** The keys of everybody's open attempts that begin with `start`. */
export const openKeys = (start: string): string[] =>
  storedKeys(ATTEMPTS + start)
    .map((key) => key.slice(ATTEMPTS.length))
    .filter(readOpenAttempt)

/** How the names of somebody's open attempts go on after `start`. */
export const openNames = (start: string, userId: string): string[] =>
  openKeys(start)
    .filter((key) => key.endsWith(`:${userId}`))
    .map((key) => key.slice(start.length, key.lastIndexOf(`:${userId}`)))

const snapshots = new Map<string, { source: unknown; attempt: Attempt | null }>()

/** The open attempt, as the same object for as long as it doesn't change. */
export function openAttemptSnapshot(key: string): Attempt | null {
  const source = unstored.get(key) ?? readStored(ATTEMPTS + key)
  if (snapshots.get(key)?.source !== source) {
    snapshots.set(key, { source, attempt: readOpenAttempt(key) })
  }
  const { attempt } = snapshots.get(key)!
  return isCurrent(attempt) ? attempt : null
}

/** Notes a sending, under the id of the one before when that asked for the same. */
export function beginAttempt<Kept>(
  key: string,
  identity: string,
  kept: Kept,
  newId = randomId,
): Attempt<Kept> {
  const known = readAttempt(key)
  const isSame = known?.identity === identity
  const attempt: Attempt<Kept> = {
    id: isSame ? known.id : newId(),
    identity,
    kept,
    sentAt: Date.now(),
    state: 'sent',
    mayExist: isSame && (known.mayExist || known.state !== 'refused'),
  }
  writeAttempt(key, attempt)
  return attempt
}

/** Changes or ends an attempt, unless another tab has gone on from it meanwhile. */
export function updateAttempt(key: string, id: string, change: Partial<Attempt> | null): void {
  const attempt = readAttempt(key)
  if (attempt?.id === id) writeAttempt(key, change && { ...attempt, ...change })
}

/** Ends an attempt that went through. Other tabs hear of it: the same may stand in a form there. */
export function completeAttempt(key: string, id: string): void {
  updateAttempt(key, id, { state: 'done' })
  updateAttempt(key, id, null)
}

export function watchCompletions<Kept>(key: string, hear: (kept: Kept) => void): () => void {
  const listener = ({ key: changed, newValue }: StorageEvent) => {
    if (changed !== ATTEMPTS + key || !newValue) return
    const { state, kept } = JSON.parse(newValue) as Attempt<Kept>
    if (state === 'done' && kept !== undefined) hear(kept)
  }
  window.addEventListener('storage', listener)
  return () => window.removeEventListener('storage', listener)
}

export const isBusy = (key: string): boolean => busy.has(key)

export function whileBusy<T>(key: string, work: () => Promise<T>): Promise<T> {
  busy.add(key)
  tell()
  return work().finally(() => {
    busy.delete(key)
    tell()
  })
}
