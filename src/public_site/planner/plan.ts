/*
 * Loads, stores and sums up the marketing plan. Tasks and challenge progress lie in browser
 * storage under separate keys, so either can be missing and falls back to its own default.
 * `loadPlan` gives the plan to edit, `savePlan` writes it back, and `figuresOf` derives the
 * numbers that the tabs show.
 */
import { like, rowsOf, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'
import { isRecord } from '@/core/wire'
import type { ContentIdea, PlannerTask } from '../plannerRecords'
import { CHALLENGE, type ChallengeProgress, emptyProgress, isDayComplete } from './challenge'
import { DEFAULT_AGENDA, NEW_TASK } from './samples'

/** What "Guardar Cambios" stores: one plan for each browser, not for each user. */
export interface Plan {
  tasks: PlannerTask[]
  progress: ChallengeProgress
}

const TASKS_KEY = 'tarvoqor_marketing_planner'
const PROGRESS_KEY = 'tarvoqor_marketing_reto'

/** The records in a list from storage or from the back end; undefined when it isn't a list. */
export const recordsIn = <Row>(list: Row[] | null | undefined): Row[] | undefined =>
  Array.isArray(list) ? list.filter(isRecord) : undefined

/**
 * Turns `null` into `undefined`, because the defaults in `loadPlan` replace only `undefined`.
 */
function storedPlan(): Partial<Plan> {
  return {
    tasks: readKept(TASKS_KEY, rowsOf(like(NEW_TASK))) ?? undefined,
    progress: readKept(PROGRESS_KEY, like<ChallengeProgress>({})) ?? undefined,
  }
}

/**
 * A blank plan starts with no tasks and doesn't look at storage. Otherwise missing tasks become
 * the sample agenda, while a stored empty list stays empty if it is read as one.
 */
export function loadPlan(isBlank: boolean): Plan {
  const { tasks = DEFAULT_AGENDA, progress = emptyProgress() } = isBlank
    ? { tasks: [] }
    : storedPlan()
  return { tasks, progress }
}

/**
 * One stored part is enough. An empty array is truthy, so it counts too.
 */
export const hasStoredPlan = (): boolean => Object.values(storedPlan()).some(Boolean)

/** False when the browser stores nothing. */
export const savePlan = ({ tasks, progress }: Plan): boolean =>
  writeStored(TASKS_KEY, tasks) && writeStored(PROGRESS_KEY, progress)

/**
 * Day, time and status come from `NEW_TASK`, since an idea has none. An idea in "VIAJES" becomes a
 * Monday noon task with the note "Idea de VIAJES".
 */
export const taskFrom = ({ title, type, platform, category }: ContentIdea): PlannerTask => ({
  ...NEW_TASK,
  content: title,
  type,
  platform,
  notes: `Idea de ${category}`,
})

/**
 * A whole percentage: 1 of 3 gives 33, and a total of 0 gives 0.
 */
const rate = (done: number, total: number) => (total ? Math.round((100 * done) / total) : 0)

export function figuresOf({ tasks, progress }: Plan) {
  const tasksDone = tasks.filter(({ completed }) => completed).length
  // Walks the fixed days, not the stored entries, so an unknown key in the progress can't add a
  // day.
  const daysComplete = CHALLENGE.filter((day, index) => isDayComplete(day, progress[index])).length
  // Stored values that aren't records are dropped before their flags are read.
  const days = Object.values(progress).filter(isRecord)
  return {
    tasksTotal: tasks.length,
    tasksDone,
    tasksRate: rate(tasksDone, tasks.length),
    daysComplete,
    reels: days.filter(({ reel }) => reel).length,
    carousels: days.filter(({ carousel }) => carousel).length,
    challengeRate: rate(daysComplete, CHALLENGE.length),
  }
}
export type PlanFigures = ReturnType<typeof figuresOf>
