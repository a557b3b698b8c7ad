import { useSyncExternalStore } from 'react'
import { asText, readKept, rowsOf } from '@/core/kept'
import { writeStored } from '@/core/storage'
import { createListeners } from '@/ui/listeners'

const KEY = 'tq_tutorials_completed'
const { watch, tell } = createListeners()
const completedTours = () => readKept(KEY, rowsOf(asText)) ?? []

export function recordCompletion(tutorialId: string): void {
  const completed = completedTours()
  if (completed.includes(tutorialId)) return
  writeStored(KEY, [...completed, tutorialId])
  tell()
}

/** The ids of the tours that were seen to their end on this device. */
export function useCompletedTours(): string[] {
  // As text, which stays equal from one read to the next.
  const ids = useSyncExternalStore(watch, () => completedTours().join())
  return ids ? ids.split(',') : []
}
