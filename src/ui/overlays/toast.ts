import type { ReactNode } from 'react'
import { createListeners } from '@/ui/listeners'

export const TOAST_MS = 2000
/** The time for each letter, long enough for a slow reader who looks up late. */
const READING_MS = 70

export interface ToastOptions {
  /** A toast takes the place of an earlier one with its id; without one, the text is the id. */
  id?: string
  duration?: number
  icon?: ReactNode
  action?: { label: string; onClick: () => void }
  /** Called when the user has pressed its button or closed it. */
  onClose?: () => void
}

/** For a notice that nobody may miss: it stays until it is answered. */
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

/** Further toasts wait for their turn. */
const MOST_AT_ONCE = 3
let showsOnlyNewest = false

/** Failures come first: behind ten successes, one would be read late or never. */
const failuresFirst = (some: Toast[]) =>
  some.toSorted((one, other) => Number(other.kind === 'error') - Number(one.kind === 'error'))

/**
 * The toasts in sight. Lasting ones, which wait for an answer or a call, leave a place to the
 * passing ones, so that a failure never waits behind them. The newest lasting ones show. Toasts
 * with a button stand on top, where they don't move when others go.
 */
export function inSight(all: Toast[]): Toast[] {
  const lasting = all.filter(({ duration, action }) => duration === Infinity || action)
  const passing = all.filter((one) => !lasting.includes(one))
  const told = failuresFirst(passing).slice(0, Math.max(1, MOST_AT_ONCE - lasting.length))
  const kept = lasting.slice(showsOnlyNewest ? -1 : told.length - MOST_AT_ONCE)
  const shown = all.filter((one) => told.includes(one) || kept.includes(one))
  return [...shown.filter(({ action }) => action), ...shown.filter(({ action }) => !action)]
}

/** How many passing toasts wait for a hidden page to be shown again. */
const MOST_UNSEEN = 3

/** The toasts that stay beside a new one. Those with a button always do: they ask for an answer. */
function staying(): Toast[] {
  const passing = toasts.filter(({ action }) => !action)
  let most = passing.length
  // Unit tests have no `document`.
  if (globalThis.document?.hidden) most = MOST_UNSEEN - 1
  if (showsOnlyNewest) most = 0
  const gone = failuresFirst(passing.toReversed()).slice(most)
  return toasts.filter((one) => !gone.includes(one))
}

/**
 * For a screen without room for several toasts, such as a game's table: each one replaces the last,
 * and only one lasting toast shows, until the returned function is called.
 */
export function keepOnlyNewest(): () => void {
  const set = (isSet: boolean) => {
    showsOnlyNewest = isSet
    publish([...toasts])
  }
  set(true)
  return () => set(false)
}

/** The time for a text that says how to go on, such as "Puedes intentarlo de nuevo". */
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

/** Shows a message in passing, and returns its id. Anything to be kept belongs on the page. */
export const toast = Object.assign(show('plain'), {
  success: show('success', () => TOAST_MS),
  error: show('error'),
  /** Stays until it is dismissed or replaced. */
  loading: show('loading', () => Infinity),
  dismiss: (id: string) => publish(toasts.filter((one) => one.id !== id)),
})
