import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { alertFailure } from '../play/alertFailure'
import type { StoryChapter, StoryMission, StoryProgress } from '../storyRecords'

export const loadChapters = (signal?: AbortSignal) =>
  http.get<{ chapters?: StoryChapter[] }>('/api/story/chapters', { signal })

export const loadMissions = (chapterId: WireId, signal?: AbortSignal) =>
  http.get<{ missions?: StoryMission[] }>(apiPath`/api/story/chapter/${chapterId}/missions`, {
    signal,
  })

export const loadProgress = (signal?: AbortSignal) =>
  http.get<{ progress?: StoryProgress }>('/api/story/progress', { signal })

/** Starting again returns the mission again. Only the mission's own screen shows a refusal. */
export const startMission = (missionId: WireId) =>
  http.post<{ mission: StoryMission }>(
    apiPath`/api/story/mission/${missionId}/start`,
    {},
    { __suppress403Toast: true },
  )

/** Can be sent again: the back end keeps the best time. */
export const completeMission = (missionId: WireId, score: number, timeMs: number) =>
  http.post(apiPath`/api/story/mission/${missionId}/complete`, { score, timeMs })

export const alertNotStarted = (failure: unknown) =>
  alertFailure(failure, 'No se pudo iniciar la misión')
