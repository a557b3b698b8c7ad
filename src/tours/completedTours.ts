import { useSyncExternalStore } from 'react'
import { readStored, readStoredJson, writeStored } from '@/core/storage'

const KEY = 'tq_tutorials_completed'
const listeners = new Set<() => void>()

function subscribe(listener: () => void) {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export function recordCompletion(tutorialId: string): void {
  const completed = readStored(KEY) === null ? [] : readStoredJson(KEY)
  if (!Array.isArray(completed) || completed.includes(tutorialId)) return
  writeStored(KEY, [...completed, tutorialId])
  for (const listener of listeners) listener()
}

/** The ids of the tours that were seen to their end on this device. */
export function useCompletedTours(): string[] {
  // As text, which stays equal from one read to the next.
  const ids = useSyncExternalStore(subscribe, () => {
    const completed = readStoredJson(KEY)
    return Array.isArray(completed) ? completed.join() : ''
  })
  return ids ? ids.split(',') : []
}
