import { useState } from 'react'
import type { PlannerTask } from '../plannerRecords'
import type { DayProgress } from './challenge'
import { hasStoredPlan, loadPlan, savePlan } from './plan'

const REPLACE_QUESTION = 'Este navegador ya tiene un plan guardado. ¿Reemplazarlo con este?'

/** The plan that is being edited. Only `save` stores it, and a change of `isBlank` starts anew. */
export function usePlan(isBlank: boolean) {
  const start = () => ({
    isBlank,
    isTheStoredOne: !isBlank,
    isUnsaved: false,
    ...loadPlan(isBlank),
  })
  const [plan, setPlan] = useState(start)
  if (plan.isBlank !== isBlank) setPlan(start())

  return {
    plan,
    changeTasks: (change: (tasks: PlannerTask[]) => PlannerTask[]) =>
      setPlan((held) => ({ ...held, isUnsaved: true, tasks: change(held.tasks) })),
    setDay: (index: number, checks: DayProgress) =>
      setPlan((held) => ({
        ...held,
        isUnsaved: true,
        progress: { ...held.progress, [index]: checks },
      })),
    save: (): 'saved' | 'declined' | 'failed' => {
      // A blank planner hasn't shown the stored plan, so it asks before replacing it.
      if (!plan.isTheStoredOne && hasStoredPlan() && !window.confirm(REPLACE_QUESTION)) {
        return 'declined'
      }
      if (!savePlan(plan)) return 'failed'
      setPlan((held) => ({ ...held, isTheStoredOne: true, isUnsaved: false }))
      return 'saved'
    },
  }
}
