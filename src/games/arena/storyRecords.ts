import type { WireId } from '@/core/wire'

export type StoryStatus = 'locked' | 'available' | 'in_progress' | 'completed'

export interface StoryChapter {
  id: WireId
  title: string
  description: string
  player_status: StoryStatus
}

export interface StoryWave {
  /** The enemies of each entry come as one group. */
  enemies?: { type?: string; count?: number }[]
  /** Between two groups, in ms. */
  interval?: number
}

export interface StoryMission {
  id: WireId
  title: string
  description: string
  mission_type: string
  /** From 1 to 5. */
  difficulty: number
  player_status: StoryStatus
  /** 0 or undefined when there is none yet. */
  best_time_ms?: number
  map_config?: { rooms?: number } | null
  boss_config?: { type: string } | null
  /** A mission with waves can also be played as a tower defence. */
  waves_config?: StoryWave[] | null
}

export interface StoryProgress {
  chapters_completed: number
  total_chapters: number
  missions_completed: number
  total_missions: number
}
