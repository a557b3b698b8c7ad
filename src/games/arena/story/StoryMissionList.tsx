/*
 * Lists the missions of one chapter as cards and lets the player enter them. The main button runs
 * the shared `start` write, which asks the back end first and hands over to `onPlay` only on
 * success. The defence button skips that write and navigates straight to its own page. A single
 * write serves the whole list, so the mission's id decides which card shows that it is starting.
 */
import { useQuery } from '@tanstack/react-query'
import { Lock, Play, RotateCcw, Shield, Timer } from 'lucide-react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import type { WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import type { StoryMission } from '../storyRecords'
import { alertNotStarted, startMission } from './calls'
import { type Foe, FoePicture } from './DungeonPicture'
import { STORY, storyQueries } from './queries'
import { statusLook } from './status'
import { FROM_LIST } from './useStory'

const MOST_STARS = 5
/**
 * Used in turn for missions without a `boss_config`: the first card shows a crawler, and so does
 * the fourth.
 */
const FOES: Foe[] = ['crawler', 'spitter', 'leaper']

/**
 * The limits matter, as `repeat` throws on a negative count. A difficulty of 3.6 gives four full
 * stars and one empty, 7 gives five full ones, and a missing one, which rounds to NaN, gives five
 * empty ones.
 */
function starsOf(difficulty: number): string {
  const stars = Math.min(MOST_STARS, Math.max(0, Math.round(difficulty) || 0))
  return '★'.repeat(stars) + '☆'.repeat(MOST_STARS - stars)
}

/**
 * Minutes are not split off: 83456 ms reads "83.5s".
 */
const secondsOf = (ms: number) => `${(ms / 1000).toFixed(1)}s`

interface MissionCardProps {
  mission: StoryMission
  index: number
  isStarting: boolean
  onStart: () => void
}

function MissionCard({ mission, index, isStarting, onStart }: MissionCardProps) {
  const navigate = useNavigate()
  // The default of 0 hides the best time of a completed mission that has none, since the line
  // needs a time above 0.
  const { player_status, best_time_ms = 0, waves_config } = mission
  const { colour, Icon } = statusLook(player_status)
  const isLocked = player_status === 'locked'
  const isDone = player_status === 'completed'
  const label = isDone ? 'Repetir' : 'Jugar'
  // The lock is tested first. The label has no wording for a locked mission, so there the icon and
  // the disabled button tell it apart.
  const PlayIcon = isLocked ? Lock : isDone ? RotateCcw : Play
  return (
    <Card className="flex flex-wrap items-center gap-3 p-3!">
      <span
        className={cx(
          'relative h-22 w-24 shrink-0 overflow-hidden rounded-field border-2 sm:h-32 sm:w-42 sideways:h-22 sideways:w-24',
          isLocked && 'grayscale',
        )}
        style={{ borderColor: colour }}
      >
        <FoePicture
          foe={mission.boss_config ? 'boss' : FOES[index % FOES.length]!}
          className="size-full"
        />
        <span
          className="absolute top-0 left-0 rounded-br-field p-1 text-veil"
          style={{ background: colour }}
        >
          <Icon className="size-4" />
        </span>
      </span>
      <div className="grid min-w-0 flex-1 basis-40 gap-0.5">
        <p className="flex flex-wrap gap-x-3 text-note text-soft">
          <span className="font-semibold text-ink">Misión {index + 1}</span>
          <span>{mission.mission_type}</span>
          <span
            role="img"
            aria-label={`Dificultad ${mission.difficulty ?? 0} de 5`}
            className="text-coin"
          >
            {starsOf(mission.difficulty)}
          </span>
        </p>
        <h3 className={cx('text-section', isLocked && 'text-soft')}>{mission.title}</h3>
        <p className="text-soft">{mission.description}</p>
        {isDone && best_time_ms > 0 && (
          <p className="flex items-center gap-1.5 text-note font-semibold">
            <Timer className="size-4 text-soft" /> Mejor tiempo: {secondsOf(best_time_ms)}
          </p>
        )}
      </div>
      <div className="flex w-full gap-2 *:flex-1 sm:w-36 sm:flex-col sideways:w-full sideways:flex-row">
        <Button
          look={isDone || isLocked ? 'quiet' : 'main'}
          icon={<PlayIcon />}
          isBusy={isStarting}
          disabled={isLocked}
          onClick={onStart}
        >
          {isStarting ? 'Iniciando...' : label}
        </Button>
        {Boolean(waves_config?.length) && (
          <Button
            look="quiet"
            icon={<Shield />}
            disabled={isLocked}
            onClick={() => void navigate(paths.storyDefense(mission.id), FROM_LIST)}
          >
            Defensa
          </Button>
        )}
      </div>
    </Card>
  )
}

export function StoryMissionList({
  chapterId,
  onPlay,
}: {
  chapterId: WireId
  onPlay: (missionId: WireId, missionType: string) => void
}) {
  // The chapter's id is part of the query's key, so another `chapterId` reads its own list instead
  // of showing the last one's.
  const missions = useQuery(storyQueries.missions(chapterId))
  // `STORY` is the start of the keys for chapters, missions and progress, so refreshing it covers
  // all three.
  const start = useWrite({
    send: (mission: StoryMission) => startMission(mission.id),
    // Must give the same id that `isRunningFor` is asked about below, or the wrong card would look
    // busy.
    rowOf: (mission) => mission.id,
    refreshes: [STORY],
    failure: null,
    // The id and type come from the pressed row, not from the back end's answer.
    onSuccess: (_, { id, mission_type }) => onPlay(id, mission_type),
    onFailure: alertNotStarted,
  })
  return (
    <Loaded
      read={missions}
      failure="No pudimos leer las misiones"
      skeleton={<p role="status">Cargando misiones...</p>}
    >
      {(rows) =>
        rows.length === 0 ? (
          <NoRows>Este capítulo aún no tiene misiones</NoRows>
        ) : (
          rows.map((mission, index) => (
            <MissionCard
              key={mission.id}
              mission={mission}
              index={index}
              isStarting={start.isRunningFor(mission.id)}
              onStart={() => void start.run(mission)}
            />
          ))
        )
      }
    </Loaded>
  )
}
