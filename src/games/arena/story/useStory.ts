import { useEffect, useEffectEvent, useState } from 'react'
import { useNavigate, useParams } from 'react-router'
import { paths } from '@/core/links/paths'
import { logFailure } from '@/core/net/failures'
import { useWrite } from '@/core/writes/useWrite'
import type { StoryMission } from '../storyRecords'
import { alertNotStarted, completeMission, startMission } from './calls'
import { STORY } from './queries'

interface Result {
  score: number
  timeMs: number
}

/**
 * One play of the mission that the address names, from its start to its stored result. Whoever
 * plays it anew gives the component that uses this another `key`.
 */
export function useStory() {
  const { missionId = '' } = useParams()
  const navigate = useNavigate()
  const [mission, setMission] = useState<StoryMission>()
  const [result, setResult] = useState<Result>()
  const saving = useWrite({
    send: ({ score, timeMs }: Result) => completeMission(missionId, score, timeMs),
    refreshes: [STORY],
    failure: null,
    onSuccess: () => setResult(undefined),
    onFailure: (failure) => logFailure('The result was not stored:', failure),
  })

  const giveUp = useEffectEvent((failure: unknown) => {
    alertNotStarted(failure)
    void navigate(paths.story)
  })
  useEffect(() => {
    let isOpen = true
    startMission(missionId).then(
      (answer) => isOpen && setMission(answer.mission),
      (failure: unknown) => isOpen && giveUp(failure),
    )
    return () => {
      isOpen = false
    }
  }, [missionId])

  return {
    /** None until the back end has let the player in. */
    mission,
    /** Call it once, when the mission is won; `ResultNote` tells what becomes of it. */
    completeMission: (score: number, timeMs: number) => {
      setResult({ score, timeMs })
      void saving.run({ score, timeMs })
    },
    unsaved: result && {
      isSending: saving.isRunning,
      sendAgain: () => void saving.run(result),
    },
  }
}

export type Unsaved = ReturnType<typeof useStory>['unsaved']
