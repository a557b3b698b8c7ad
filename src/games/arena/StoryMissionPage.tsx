import { useEffect, useState } from 'react'
import { useParams } from 'react-router'
import { DungeonMission } from './dungeon/DungeonMission'
import { leaveFullScreen } from './dungeon/fullScreen'
import { WholeScreen } from './play/WholeScreen'

/** A mission of the story, as a dungeon that fills the window. */
export function StoryMissionPage() {
  const { missionId } = useParams()
  const [tries, setTries] = useState(0)
  useEffect(() => leaveFullScreen, [])
  return (
    <WholeScreen className="bg-[#080c15]">
      <DungeonMission key={`${missionId} ${tries}`} onRestart={() => setTries(tries + 1)} />
    </WholeScreen>
  )
}
