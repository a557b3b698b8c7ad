/*
 * Leads the player from a mission's briefing into its tower defence game, and back to the
 * beginning for another try. The story hook supplies the mission and the way out; until there is a
 * mission, a loading notice is shown. Starting goes in one direction only, and a retry passes
 * through the outer component, which replaces the whole inner one.
 */
import { Shield } from 'lucide-react'
import { useState } from 'react'
import { GameRoom } from '@/games/rooms/GameRoom'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MissionGame } from './defence/MissionGame'
import { useStory } from './story/useStory'
import type { StoryMission } from './storyRecords'

/** A mission of the story, as a tower defence. Each try starts it anew. */
export function StoryDefenseMission() {
  // Serves as a key: a new number makes React discard Mission with its state, so isPlaying is
  // false again and the retry passes through the briefing.
  const [tries, setTries] = useState(1)
  return (
    <GameRoom light="#3a1420" className="max-w-5xl xl:max-w-none">
      <Mission key={tries} onRetry={() => setTries(tries + 1)} />
    </GameRoom>
  )
}

function Mission({ onRetry }: { onRetry: () => void }) {
  const story = useStory()
  const { mission } = story
  const [isPlaying, setIsPlaying] = useState(false)
  // Comes after the hooks, since React needs the same hooks in each render.
  if (!mission) {
    return (
      <p role="status" className="m-auto grid justify-items-center gap-3 text-soft">
        <Shield className="size-10 animate-pulse text-accent" />
        Cargando misión...
      </p>
    )
  }
  return isPlaying ? (
    <MissionGame {...{ mission, story, onRetry }} />
  ) : (
    <Briefing mission={mission} onStart={() => setIsPlaying(true)} onLeave={story.leave} />
  )
}

function Briefing({
  mission,
  onStart,
  onLeave,
}: {
  mission: StoryMission
  onStart: () => void
  onLeave: () => void
}) {
  // Without waves_config the line for waves is left out, while an empty list would show 0, since
  // an empty array is truthy.
  const { title, description, difficulty, mission_type, waves_config } = mission
  return (
    <Card className="m-auto grid w-full max-w-md gap-4 p-6!">
      <header className="grid justify-items-center gap-2 text-center">
        <Shield className="size-10 text-accent" />
        <h1 className="text-title">{title}</h1>
        <p className="text-soft">{description}</p>
      </header>
      <ul className="grid gap-1 text-center">
        <li>Dificultad: {difficulty}/5</li>
        <li>Tipo: {mission_type}</li>
        {waves_config && <li>Oleadas: {waves_config.length}</li>}
      </ul>
      <div className="grid gap-2">
        <Button onClick={onStart}>Iniciar Misión</Button>
        <Button look="quiet" onClick={onLeave}>
          Volver
        </Button>
      </div>
    </Card>
  )
}
