import type { ReactNode } from 'react'

export const TOAST_MS = 2000

export interface ToastOptions {
  /** A toast takes the place of an earlier one with its id; without one, the text is the id. */
  id?: string
  duration?: number
  icon?: ReactNode
  action?: { label: string; onClick: () => void }
}

export interface Toast extends ToastOptions {
  id: string
  kind: 'plain' | 'success' | 'error' | 'loading'
  text: string
  duration: number
}

let toasts: Toast[] = []
const listeners = new Set<() => void>()

function publish(next: Toast[]): void {
  toasts = next
  for (const listener of listeners) listener()
}

export const currentToasts = () => toasts

export function watchToasts(listener: () => void): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

let showsOnlyNewest = false

/** For a screen without room for a pile: each toast takes the place of the last, until the result is called. */
export function keepOnlyNewest(): () => void {
  showsOnlyNewest = true
  return () => {
    showsOnlyNewest = false
  }
}

const show =
  (kind: Toast['kind'], usualDuration = TOAST_MS) =>
  (text: string, { id = text, duration = usualDuration, ...rest }: ToastOptions = {}): string => {
    const next = { ...rest, id, kind, text, duration }
    const isShown = toasts.some((one) => one.id === id)
    // One with a button asks for an answer, and stays.
    if (showsOnlyNewest) publish([...toasts.filter((one) => one.action && one.id !== id), next])
    else publish(isShown ? toasts.map((one) => (one.id === id ? next : one)) : [...toasts, next])
    return id
  }

/** Says something in passing, and gives the toast's id. What must be kept belongs on the page. */
export const toast = Object.assign(show('plain'), {
  success: show('success'),
  error: show('error'),
  /** Stays until it is dismissed or replaced. */
  loading: show('loading', Infinity),
  dismiss: (id: string) => publish(toasts.filter((one) => one.id !== id)),
})
