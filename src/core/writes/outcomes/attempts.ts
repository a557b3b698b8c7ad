import { present, or, readKept, type Shape } from '@/core/kept'
import { lookNowAndThen } from '@/core/net/polling'
import { randomId } from '@/core/numbers'
import { readStored, storedKeys, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'
import { ATTEMPTS, attemptShape, isOpen } from '../mayBeOpen'

/**
 * One try at something that must not happen twice. The browser keeps it until its outcome is known,
 * so that a reopened dialog, a reload or another tab goes on with it and starts no second one.
 */
export interface Attempt<Kept = unknown> {
  id: string
  /** What was asked for. With another identity, it is another operation. */
  identity: string
  /**
   * The data that settling it needs. Absent if the browser had no room for it, or if this release
   * can't read it: then only its owner can look it up.
   */
  kept?: Kept
  sentAt: number
  /** `failing`: the back end keeps failing at it. `missing`: a read didn't find its result. */
  state: 'sent' | 'unanswered' | 'failing' | 'refused' | 'missing' | 'done'
  /** An earlier sending got no answer, so the id stays even after a refusal. */
  mayExist?: boolean
  /** It has no time limit: only its owner ends it. */
  isLasting?: boolean
}

/** After this time, the same input counts as a new operation. */
const LIFETIME_MS = 12 * 3_600_000

const isCurrent = (attempt: Attempt | null): attempt is Attempt =>
  attempt !== null && (attempt.isLasting || Date.now() - attempt.sentAt < LIFETIME_MS)

/**
 * Attempts contain typed data, such as a cédula, so they are deleted once they have no more use.
 */
function eraseLapsedAttempts(): void {
  for (const key of storedKeys(ATTEMPTS)) {
    const attempt = readKept(key, attemptShape)
    writeStored(key, isCurrent(attempt) ? attempt : null)
  }
}
eraseLapsedAttempts()

/** Holds the attempts that the browser can't store. */
const unstored = new Map<string, Attempt>()
/** The operations that this page is sending or looking up at the moment. */
const busy = new Set<string>()
const { watch, tell } = createListeners()

export function watchAttempts(listener: () => void): () => void {
  const leave = watch(listener)
  window.addEventListener('storage', listener)
  // An attempt may have lapsed while the page was asleep.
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
    // A photo may be too large to store, but its id isn't.
    writeStored(ATTEMPTS + key, { ...attempt, kept: undefined })
  }
  tell()
}

/** The attempt, if its outcome is still unknown. */
export function readOpenAttempt<Kept>(key: string, shape: Shape<Kept>): Attempt<Kept> | null {
  const attempt = readAttempt(key)
  return attempt && isOpen(attempt)
    ? { ...attempt, kept: or(shape, undefined)(attempt.kept) }
    : null
}

/** The keys of all users' open attempts that begin with `start`. */
export const openKeys = (start: string): string[] =>
  storedKeys(ATTEMPTS + start)
    .map((key) => key.slice(ATTEMPTS.length))
    .filter((key) => readOpenAttempt(key, present)?.kept !== undefined)

/** The rest of the names of a user's open attempts, after `start`. */
export const openNames = (start: string, userId: string): string[] =>
  openKeys(start)
    .filter((key) => key.endsWith(`:${userId}`))
    .map((key) => key.slice(start.length, key.lastIndexOf(`:${userId}`)))

const snapshots = new Map<string, { source: unknown; attempt: Attempt | null }>()

/** The open attempt; the same object for as long as it doesn't change. */
export function openAttemptSnapshot<Kept>(key: string, shape: Shape<Kept>): Attempt<Kept> | null {
  const source = unstored.get(key) ?? readStored(ATTEMPTS + key)
  if (snapshots.get(key)?.source !== source) {
    snapshots.set(key, { source, attempt: readOpenAttempt(key, shape) })
  }
  const { attempt } = snapshots.get(key)!
  return isCurrent(attempt) ? (attempt as Attempt<Kept>) : null
}

/** Notes that something is being sent. The same input keeps the id of the attempt before. */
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

/** Changes or ends an attempt, unless another tab has replaced it meanwhile. */
export function updateAttempt(key: string, id: string, change: Partial<Attempt> | null): void {
  const attempt = readAttempt(key)
  if (attempt?.id === id) writeAttempt(key, change && { ...attempt, ...change })
}

/**
 * Ends an attempt that succeeded, and tells other tabs: the same input may stand in a form there.
 */
export function completeAttempt(key: string, id: string): void {
  updateAttempt(key, id, { state: 'done' })
  updateAttempt(key, id, null)
}

export function watchCompletions(key: string, hear: (kept: unknown) => void): () => void {
  const listener = ({ key: changed, newValue }: StorageEvent) => {
    if (changed !== ATTEMPTS + key || !newValue) return
    const { state, kept } = JSON.parse(newValue) as Attempt
    if (state === 'done') hear(kept)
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
