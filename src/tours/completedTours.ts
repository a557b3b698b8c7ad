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

/** The ids of the tours that were completed on this device. */
export function useCompletedTours(): string[] {
  // Read as text: a new array on each read would render without end.
  const ids = useSyncExternalStore(watch, () => completedTours().join())
  return ids ? ids.split(',') : []
}
