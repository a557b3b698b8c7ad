import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'
import type { TutorialConfig, TutorialMode } from '../records'

export interface RunningTour {
  tutorialConfig: TutorialConfig
  currentStep: number
  mode: TutorialMode
}

const RUNNING_KEY = 'tq_tutorial_state'

/** The tour that a reload has interrupted, with the steps and texts that it began with. */
export function readRunningTour(): RunningTour | null {
  const stored = readKept(RUNNING_KEY, like<Partial<RunningTour> & { isActive?: boolean }>({}))
  const { isActive, tutorialConfig, currentStep = 0, mode = 'first-time' } = stored ?? {}
  // A damaged value counts as no tour: the whole application renders inside this provider.
  return isActive === true && tutorialConfig?.steps?.[currentStep]
    ? { tutorialConfig, currentStep, mode }
    : null
}

export function saveRunningTour(tour: RunningTour | null): void {
  writeStored(RUNNING_KEY, tour && { isActive: true, ...tour })
}
