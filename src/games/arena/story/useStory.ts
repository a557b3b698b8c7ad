import { useEffect, useEffectEvent, useState } from 'react'
import { useLocation, useNavigate, useParams } from 'react-router'
import { asNumber, or, record, asText } from '@/core/kept'
import { paths } from '@/core/links/paths'
import { readAgain } from '@/core/net/queryClient'
import { alertFailure } from '../play/alertFailure'
import { keptResults } from '../play/keptResults'
import { sendUntilHeard } from '../play/sendUntilHeard'
import { useNoOldSteps, withoutOwnSteps } from '../play/useBackStep'
import type { StoryMission } from '../storyRecords'
import { alertNotStarted, completeMission, startMission } from './calls'
import { STORY } from './queries'

interface MissionResult {
  missionId: string
  score: number
  timeMs: number
}

export const keptResult = record<MissionResult>({
  missionId: asText,
  score: asNumber,
  // An unknown time must not become the best one.
  timeMs: or(asNumber, 3_600_000),
})

/**
 * Sends results also after the mission's screen has closed, and unlocks the next mission in the
 * story's list.
 */
const results = keptResults('story', keptResult, async ({ missionId, score, timeMs }) => {
  try {
    await sendUntilHeard({
      send: () => completeMission(missionId, score, timeMs),
      failure: 'The result was not stored:',
    })
    readAgain([STORY])
  } catch (refusal) {
    alertFailure(refusal, 'No se pudo guardar tu resultado')
    throw refusal
  }
})

export const sendLeftResults = results.sendLeft

export const LEAVE_MISSION = 'Tu misión sigue en marcha. ¿Salir y perderla?'

/** The state of a link from the story's list into a mission. */
export const FROM_LIST = { state: { isFromList: true } }

/**
 * One game of the mission in the address, from its start to its stored result. For a new game, the
 * component that uses this needs another `key`.
 */
export function useStory() {
  const { missionId = '' } = useParams()
  const navigate = useNavigate()
  const { state } = useLocation()
  const [mission, setMission] = useState<StoryMission>()
  const [isSaving, setIsSaving] = useState(false)
  useNoOldSteps()

  /** Leaves for the story's list. Back then doesn't lead into the finished mission. */
  const leave = () =>
    withoutOwnSteps(() => {
      void navigate(paths.story, { replace: true })
      // Back to the list that is already in the history, which adds no second entry for it.
      if (state?.isFromList) void navigate(-1)
    })
  const giveUp = useEffectEvent((failure: unknown) => {
    alertNotStarted(failure)
    leave()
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
    /** Undefined until the back end has allowed the player in. */
    mission,
    /** Call it once, when the mission is won. */
    completeMission: (score: number, timeMs: number) => {
      setIsSaving(true)
      const end = () => setIsSaving(false)
      results.send({ missionId, score, timeMs: Math.round(timeMs) }).then(end, end)
    },
    /** The result is being sent; `SavingNote` says so. */
    isSaving,
    leave,
  }
}
