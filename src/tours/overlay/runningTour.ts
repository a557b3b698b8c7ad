import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'
import type { TutorialConfig, TutorialMode } from '../records'

export interface RunningTour {
  tutorialConfig: TutorialConfig
  currentStep: number
  mode: TutorialMode
}

const RUNNING_KEY = 'tq_tutorial_state'

/** The tour that a reload interrupted, with the steps and texts it began with. */
export function readRunningTour(): RunningTour | null {
  const stored = readKept(RUNNING_KEY, like<Partial<RunningTour> & { isActive?: boolean }>({}))
  const { isActive, tutorialConfig, currentStep = 0, mode = 'first-time' } = stored ?? {}
  // The whole application renders inside the tours: a damaged value must not stop it.
  return isActive === true && tutorialConfig?.steps?.[currentStep]
    ? { tutorialConfig, currentStep, mode }
    : null
}

export function saveRunningTour(tour: RunningTour | null): void {
  writeStored(RUNNING_KEY, tour && { isActive: true, ...tour })
}
