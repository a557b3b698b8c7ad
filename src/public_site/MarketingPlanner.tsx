/*
 * Edits a plan of social media posts in four tabs that work on shared state. usePlan holds the
 * tasks and the progress, and the figures are worked out from the plan on each render. Generated
 * plans and picked ideas both enter through changeTasks. Nothing here saves by itself: only the
 * button calls save, and until then the unsaved flag brings up the questions about replacing or
 * leaving.
 */
import { CalendarDays, ChartColumn, Lightbulb, Save, Trophy } from 'lucide-react'
import { useState } from 'react'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { Button } from '@/ui/Button'
import { agreesToDropWork } from '@/ui/overlays/unsavedWork'
import { Tabs } from '@/ui/Tabs'
import { AgendaTab } from './planner/AgendaTab'
import { ChallengeTab } from './planner/ChallengeTab'
import { IdeasTab } from './planner/IdeasTab'
import { MetricsTab } from './planner/MetricsTab'
import { figuresOf, recordsIn, taskFrom } from './planner/plan'
import { BUILT_IN_IDEAS } from './planner/samples'
import { useGoal } from './planner/useGoal'
import { useNotice } from './planner/useNotice'
import { usePlan } from './planner/usePlan'
import type { ContentIdea, GeneratedPlan } from './plannerRecords'

/**
 * `as const` keeps the four values as literal types, so the tab state below accepts no other
 * string.
 */
const TABS = (
  [
    ['agenda', 'Planner', CalendarDays],
    ['challenge', 'Reto 20 Días', Trophy],
    ['ideas', 'Banco Ideas', Lightbulb],
    ['metrics', 'Métricas', ChartColumn],
  ] as const
).map(([value, name, Icon]) => ({
  value,
  label: (
    <>
      <Icon className="size-4.5" />
      {name}
    </>
  ),
}))

const REPLACE_QUESTION = 'Tu plan tiene cambios sin guardar. ¿Reemplazarlo por el de Bexo?'
const LEAVE_QUESTION = 'Tu plan tiene cambios sin guardar. ¿Salir y descartarlos?'

/** Plans posts for social media. A blank planner ignores the plan that this browser has saved. */
export function MarketingPlanner({ isBlank = false }: { isBlank?: boolean }) {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('agenda')
  // The ideas are not handed to usePlan, so saving leaves them out and each mount starts from the
  // built-in ones.
  const [ideas, setIdeas] = useState(BUILT_IN_IDEAS)
  const { plan, changeTasks, setDay, save } = usePlan(isBlank)
  const { notice, say } = useNotice()
  const figures = figuresOf(plan)

  const takeOver = (generated: GeneratedPlan) => {
    const tasks = recordsIn(generated.planner?.tasks)
    // Tasks and ideas are replaced independently: an answer with ideas but no usable tasks leaves
    // the present tasks alone. Every generated task starts as not done, even if it arrives marked
    // completed.
    if (tasks) changeTasks(() => tasks.map((task) => ({ ...task, completed: false })))
    setIdeas((held) => recordsIn(generated.ideas) ?? held)
  }
  // The last argument asks for consent only when there is something to lose; a plan without
  // unsaved changes gives way at once.
  const goal = useGoal(takeOver, say, () => !plan.isUnsaved || agreesToDropWork(REPLACE_QUESTION))

  const addIdea = (idea: ContentIdea) => {
    changeTasks((tasks) => [...tasks, taskFrom(idea)])
    setTab('agenda')
    say('✅ Idea añadida al planner')
  }
  const saveAndSay = () => {
    // Other outcomes than these two pass without a notice.
    const outcome = save()
    if (outcome === 'saved') say('✅ Progreso guardado localmente')
    if (outcome === 'failed') say('❌ Este navegador no permitió guardar')
  }

  // The key on the panel remounts it at each tab change, which replays its entrance animation.
  // State that must outlive a tab, such as `goal`, is therefore held up here.
  return (
    <div className="grid min-w-0 gap-5">
      <header className="flex justify-between gap-3 max-sm:flex-col sm:items-center">
        <div>
          <h2 className="text-section">Marketing Command Center</h2>
          <p className="text-soft">Planeación estratégica y seguimiento de campañas</p>
        </div>
        <Button icon={<Save />} onClick={saveAndSay}>
          Guardar Cambios
        </Button>
      </header>
      <Tabs label="Planificador" tabs={TABS} value={tab} onChange={setTab}>
        <div key={tab} className="grid animate-appear gap-4">
          {tab === 'agenda' && (
            <AgendaTab tasks={plan.tasks} onChange={changeTasks} {...{ figures, goal }} />
          )}
          {tab === 'challenge' && (
            <ChallengeTab progress={plan.progress} figures={figures} onChange={setDay} />
          )}
          {tab === 'ideas' && <IdeasTab ideas={ideas} onUse={addIdea} />}
          {tab === 'metrics' && <MetricsTab figures={figures} />}
        </div>
      </Tabs>
      {notice}
      {plan.isUnsaved && <AskBeforeLeaving question={LEAVE_QUESTION} />}
    </div>
  )
}
