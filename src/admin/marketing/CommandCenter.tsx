import { useEffect, useState } from 'react'
import { formatCount } from '@/core/format'
import { FigureCard } from '@/ui/FigureCard'
import { TitledCard } from '@/ui/TitledCard'
import { readPlan, storePlan } from './storedPlan'

/** Sums up the plan that this browser keeps. */
export function CommandCenter() {
  const [plan] = useState(readPlan)
  useEffect(() => void storePlan(plan), [plan])
  return (
    <TitledCard
      title="Centro de comando"
      note="Este panel es nativo (sin iframes) para evitar bucles. Aquí consolidaremos campañas, tareas y resultados."
    >
      <FigureCard
        figures={[
          { label: 'Plan', value: plan.title || 'Plan de marketing' },
          {
            label: 'Acciones',
            value: formatCount(Array.isArray(plan.items) ? plan.items.length : 0),
          },
          { label: 'Estado', value: 'Operativo' },
        ]}
      />
    </TitledCard>
  )
}
