import type { ReactNode } from 'react'
import { createListeners } from '@/ui/listeners'

export const TOAST_MS = 2000
/** For each letter, for somebody who reads slowly and looks up late. */
const READING_MS = 70

export interface ToastOptions {
  /** A toast takes the place of an earlier one with its id; without one, the text is the id. */
  id?: string
  duration?: number
  icon?: ReactNode
  action?: { label: string; onClick: () => void }
  /** Its reader has answered it or taken it away. */
  onClose?: () => void
}

/** For what nobody may miss: it stays until its reader has answered it. */
export const UNTIL_SEEN = {
  duration: Infinity,
  action: { label: 'Entendido', onClick: () => undefined },
} satisfies ToastOptions

export interface Toast extends ToastOptions {
  id: string
  kind: 'plain' | 'success' | 'error' | 'loading'
  text: string
  duration: number
}

let toasts: Toast[] = []
const { watch, tell } = createListeners()
export const watchToasts = watch

function publish(next: Toast[]): void {
  toasts = next
  tell()
}

export const currentToasts = () => toasts

/** Further ones wait for their turn. */
const MOST_AT_ONCE = 3
let showsOnlyNewest = false

/** Whoever calls off ten orders in a row would else read late, or never, that one of them still stands. */
const failuresFirst = (some: Toast[]) =>
  some.toSorted((one, other) => Number(other.kind === 'error') - Number(one.kind === 'error'))

/**
 * The toasts that have a place. Those that stay, for an answer or while a call is on its way, leave one to
 * what passes: a payment's failure would wait behind them unread. Of them, the newest can wait least.
 * Those with a button come first: others go by themselves, and would move it away from a thumb on its way.
 */
export function inSight(all: Toast[]): Toast[] {
  const lasting = all.filter(({ duration, action }) => duration === Infinity || action)
  const passing = all.filter((one) => !lasting.includes(one))
  const told = failuresFirst(passing).slice(0, Math.max(1, MOST_AT_ONCE - lasting.length))
  const kept = lasting.slice(showsOnlyNewest ? -1 : told.length - MOST_AT_ONCE)
  const shown = all.filter((one) => told.includes(one) || kept.includes(one))
  return [...shown.filter(({ action }) => action), ...shown.filter(({ action }) => !action)]
}

/** So many passing ones wait for a page that is hidden: a long absence has more to say than that. */
const MOST_UNSEEN = 3

/** Those that stay beside a new one. One with a button asks for an answer, and always does. */
function staying(): Toast[] {
  const passing = toasts.filter(({ action }) => !action)
  let most = passing.length
  // What a unit test calls has no page.
  if (globalThis.document?.hidden) most = MOST_UNSEEN - 1
  if (showsOnlyNewest) most = 0
  const gone = failuresFirst(passing.toReversed()).slice(most)
  return toasts.filter((one) => !gone.includes(one))
}

/**
 * For a screen without room for a pile, as a table with its cards: each toast takes the place of the last,
 * and of those that stay, one shows at a time, until the result is called.
 */
export function keepOnlyNewest(): () => void {
  const set = (isSet: boolean) => {
    showsOnlyNewest = isSet
    publish([...toasts])
  }
  set(true)
  return () => set(false)
}

/** What tells the way on, as "Puedes intentarlo de nuevo", takes a while to read. */
const toRead = (text: string) => Math.max(TOAST_MS, text.length * READING_MS)

const show =
  (kind: Toast['kind'], usualDuration = toRead) =>
  (
    text: string,
    { id = text, duration = usualDuration(text), ...rest }: ToastOptions = {},
  ): string => {
    const next = { ...rest, id, kind, text, duration }
    const others = staying()
    const isShown = others.some((one) => one.id === id)
    publish(isShown ? others.map((one) => (one.id === id ? next : one)) : [...others, next])
    return id
  }

/** Says something in passing, and gives the toast's id. What must be kept belongs on the page. */
export const toast = Object.assign(show('plain'), {
  success: show('success', () => TOAST_MS),
  error: show('error'),
  /** Stays until it is dismissed or replaced. */
  loading: show('loading', () => Infinity),
  dismiss: (id: string) => publish(toasts.filter((one) => one.id !== id)),
})
