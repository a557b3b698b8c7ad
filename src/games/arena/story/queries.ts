import { queryOptions } from '@tanstack/react-query'
import { sharedKey } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { loadChapters, loadMissions, loadProgress } from './calls'

/** The key of everything that a mission's start or result changes. */
export const STORY = sharedKey('story')

// Always read anew: a mission may have been won meanwhile.
export const storyQueries = {
  chapters: queryOptions({
    queryKey: [...STORY, 'chapters'],
    queryFn: async ({ signal }) => (await loadChapters(signal)).chapters ?? [],
    gcTime: 0,
  }),
  missions: (chapterId: WireId) =>
    queryOptions({
      queryKey: [...STORY, 'missions', String(chapterId)],
      queryFn: async ({ signal }) => (await loadMissions(chapterId, signal)).missions ?? [],
      gcTime: 0,
    }),
  progress: queryOptions({
    queryKey: [...STORY, 'progress'],
    queryFn: async ({ signal }) => (await loadProgress(signal)).progress ?? null,
    gcTime: 0,
  }),
}
