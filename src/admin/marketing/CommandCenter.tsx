/*
 * Reads the kept plan once when mounted, writes it back, and shows its title and number of
 * actions.
 */
import { useEffect, useState } from 'react'
import { formatCount } from '@/core/format'
import { Stat } from '@/ui/Card'
import { TitledCard } from '@/ui/TitledCard'
import { readPlan, storePlan } from './storedPlan'

/** A summary of the plan that this browser keeps. */
export function CommandCenter() {
  // The function itself is passed, so React calls it on the first render only. Coming back to the
  // tab mounts this anew and reads the plan again.
  const [plan] = useState(readPlan)
  // The void drops what storePlan returns, since React would take a returned value for the
  // effect's cleanup.
  useEffect(() => void storePlan(plan), [plan])
  return (
    <TitledCard
      title="Centro de comando"
      note="Este panel es nativo (sin iframes) para evitar bucles. Aquí consolidaremos campañas, tareas y resultados."
    >
      <div className="grid grid-cols-2 gap-3 *:first:col-span-2 @xl:grid-cols-4">
        <Stat label="Plan" value={plan.title || 'Plan de marketing'} />
        <Stat
          label="Acciones"
          value={formatCount(Array.isArray(plan.items) ? plan.items.length : 0)}
        />
        <Stat label="Estado" value="Operativo" />
      </div>
    </TitledCard>
  )
}
