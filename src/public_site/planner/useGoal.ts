import { useState } from 'react'
import { http } from '@/core/net/http'
import { useWrite } from '@/core/writes/useWrite'
import type { GeneratedPlan, PlanRequest } from '../plannerRecords'

/**
 * The goal that Bexo is asked to plan for. The planner holds it, so that it stays when the tab
 * changes.
 */
export function useGoal(
  onPlan: (plan: GeneratedPlan) => void,
  say: (text: string) => void,
  /** Asks whether the current plan may be replaced. */
  mayReplace: () => boolean,
) {
  const [text, setText] = useState('')
  const generation = useWrite({
    send: (request: PlanRequest) =>
      http.post<GeneratedPlan | undefined>('/api/sharing/generate-plan', request),
    refreshes: { nothingBecause: 'a plan lives in the browser' },
    failure: null,
    onSuccess: (plan) => {
      onPlan(plan ?? {})
      say('✨ ¡Plan generado por Bexo!')
      setText('')
    },
    onFailure: () => say('❌ Error al generar el plan'),
  })
  const generate = () => {
    if (!text.trim()) say('❌ Escribe un objetivo primero')
    else if (mayReplace()) void generation.run({ prompt: text })
  }
  return { text, setText, generate, isGenerating: generation.isRunning }
}
export type Goal = ReturnType<typeof useGoal>
