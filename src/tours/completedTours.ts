import { useSyncExternalStore } from 'react'
import { readStored, readStoredJson, writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'

const KEY = 'tq_tutorials_completed'
const { watch, tell } = createListeners()

export function recordCompletion(tutorialId: string): void {
  const completed = readStored(KEY) === null ? [] : readStoredJson(KEY)
  if (!Array.isArray(completed) || completed.includes(tutorialId)) return
  writeStored(KEY, [...completed, tutorialId])
  tell()
}

/** The ids of the tours that were seen to their end on this device. */
export function useCompletedTours(): string[] {
  // As text, which stays equal from one read to the next.
  const ids = useSyncExternalStore(watch, () => {
    const completed = readStoredJson(KEY)
    return Array.isArray(completed) ? completed.join() : ''
  })
  return ids ? ids.split(',') : []
}
