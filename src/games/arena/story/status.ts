import { CircleCheck, CirclePlay, Lock, type LucideIcon, Sparkles } from 'lucide-react'
import type { StoryStatus } from '../storyRecords'

/** The look of each state, on every card. */
const LOOKS: Record<StoryStatus, { colour: string; Icon: LucideIcon }> = {
  locked: { colour: '#64748b', Icon: Lock },
  available: { colour: '#22d3ee', Icon: Sparkles },
  in_progress: { colour: '#fbbf24', Icon: CirclePlay },
  completed: { colour: '#22c55e', Icon: CircleCheck },
}

/** An unknown state counts as available. */
export const statusLook = (status: StoryStatus) => LOOKS[status] ?? LOOKS.available
