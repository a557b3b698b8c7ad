import type { WireId } from '@/core/wire'

export type StoryStatus = 'locked' | 'available' | 'in_progress' | 'completed'

export interface StoryChapter {
  id: WireId
  title: string
  description: string
  player_status: StoryStatus
}

export interface StoryWave {
  /** Each entry enters as one group. */
  enemies?: { type?: string; count?: number }[]
  /** Between two entries, in ms. */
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
  /** 0 or absent: none yet. */
  best_time_ms?: number
  map_config?: { rooms?: number } | null
  boss_config?: { type: string } | null
  /** Such a mission can also be played as a defence. */
  waves_config?: StoryWave[] | null
}

export interface StoryProgress {
  chapters_completed: number
  total_chapters: number
  missions_completed: number
  total_missions: number
}
