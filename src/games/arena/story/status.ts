import { CircleCheck, CirclePlay, Lock, type LucideIcon, Sparkles } from 'lucide-react'
import type { StoryStatus } from '../storyRecords'

/** How each state shows on every card. */
const LOOKS: Record<StoryStatus, { colour: string; Icon: LucideIcon }> = {
  locked: { colour: '#64748b', Icon: Lock },
  available: { colour: '#22d3ee', Icon: Sparkles },
  in_progress: { colour: '#fbbf24', Icon: CirclePlay },
  completed: { colour: '#22c55e', Icon: CircleCheck },
}

/** A record without a known state can be opened, and looks like it. */
export const statusLook = (status: StoryStatus) => LOOKS[status] ?? LOOKS.available
