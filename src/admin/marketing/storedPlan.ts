/*
 * Keeps the marketing plan in the browser's storage, wrapped in an object under plannerDraft.
 */
import { like, readKept } from '@/core/kept'
import { writeStored } from '@/core/storage'

const KEY = 'tq_marketing_planner_v1'

interface MarketingPlan {
  title?: string
  objective?: string
  kpis?: string
  notes?: string
  items?: unknown[]
}

/**
 * Serves twice: as the pattern that a kept plan is read against, and as the plan when none is
 * found.
 */
const NEW_PLAN: MarketingPlan = {
  title: 'Planificador de marketing',
  objective: '',
  kpis: '',
  notes: '',
  items: [],
}

/** The plan that this browser keeps, or a new one. */
export const readPlan = (): MarketingPlan =>
  readKept(KEY, like({ plannerDraft: NEW_PLAN }))?.plannerDraft ?? NEW_PLAN

export const storePlan = (plannerDraft: MarketingPlan) => writeStored(KEY, { plannerDraft })
