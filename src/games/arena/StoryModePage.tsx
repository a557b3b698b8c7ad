/*
 * Shows the campaign: its chapters, the missions of the open one and a line of overall progress.
 * Chapters and progress are separate queries, so the progress line doesn't wait for the chapters.
 * Once these are there, the one to continue with is opened, and from then on a press on a card
 * changes it. Choosing a mission navigates to its own page.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { sameId, type WireId } from '@/core/wire'
import { GameRoom } from '@/games/rooms/GameRoom'
import { WayOutSideways } from '@/games/rooms/WayOutSideways'
import { Loaded } from '@/ui/lists/Loaded'
import { ChapterCard } from './story/ChapterCard'
import { DungeonArt } from './story/DungeonPicture'
import { storyQueries } from './story/queries'
import { StoryMissionList } from './story/StoryMissionList'
import { FROM_LIST } from './story/useStory'
import type { StoryChapter } from './storyRecords'

/** Shown until the length of the campaign has been read. */
const EXPECTED = { chapters: 5, missions: 7 }

/**
 * Has no loading or failure state of its own: until the read succeeds it shows 0/5 and 0/7.
 */
function ProgressLine() {
  const { data: progress } = useQuery(storyQueries.progress)
  const { chapters_completed = 0, missions_completed = 0 } = progress ?? {}
  // A total of 0 also gives way to the expected number, so the line never reads 0/0.
  const chapters = progress?.total_chapters || EXPECTED.chapters
  const missions = progress?.total_missions || EXPECTED.missions
  return (
    <p className="flex gap-2 text-soft [&_b]:text-ink">
      <span>
        <b>
          {chapters_completed}/{chapters}
        </b>{' '}
        Capítulos
      </span>
      <span className="text-faint">|</span>
      <span>
        <b>
          {missions_completed}/{missions}
        </b>{' '}
        Misiones
      </span>
    </p>
  )
}

/** The chapter in which the campaign continues. */
const currentOf = (chapters: StoryChapter[]) =>
  chapters.find(({ player_status }) => /available|in_progress/.test(player_status)) ??
  chapters.findLast(({ player_status }) => player_status === 'completed')

/**
 * currentOf decides the open chapter once, when this mounts. With completed, completed, available
 * it opens the third; with all three completed, also the third, as the last one. If no chapter
 * fits, nothing is open until a card is pressed.
 */
function Chapters({ chapters }: { chapters: StoryChapter[] }) {
  const navigate = useNavigate()
  // The chapter that the visit began with stays open, also after its last mission was won.
  const [openId, setOpenId] = useState<WireId | undefined>(() => currentOf(chapters)?.id)
  // Looked up by id in each render, so a list that was read again supplies the fresh chapter. The
  // result is an element of the same array, which is why the cards can compare with ===.
  const open = chapters.find(({ id }) => sameId(id, openId))
  return (
    <div className="grid gap-6 lg:grid-cols-[22.5rem_1fr] lg:gap-8 sideways:grid-cols-[14rem_1fr] sideways:gap-4">
      <div className="no-scrollbar -mx-4 flex snap-x gap-3 overflow-x-auto px-4 py-1 lg:mx-0 lg:flex-col lg:overflow-visible lg:px-0 sideways:mr-0 sideways:flex-col sideways:overflow-visible sideways:pr-0">
        {chapters.map((chapter, index) => (
          <ChapterCard
            key={chapter.id}
            chapter={chapter}
            index={index}
            isOpen={chapter === open}
            onOpen={() => setOpenId(chapter.id)}
          />
        ))}
      </div>
      {open && (
        <section aria-label={open.title} className="grid content-start gap-3">
          <div>
            <h2 className="text-title">{open.title}</h2>
            <p className="text-soft">{open.description}</p>
          </div>
          <StoryMissionList
            key={open.id}
            chapterId={open.id}
            onPlay={(missionId) => void navigate(paths.storyMission(missionId), FROM_LIST)}
          />
        </section>
      )}
    </div>
  )
}

/**
 * Chapters sits inside Loaded because it picks its chapter only on mounting: given an empty list
 * first, it would stay without one after the rows arrived.
 */
export function StoryModePage() {
  const chapters = useQuery(storyQueries.chapters)
  return (
    <GameRoom light="#14283a" className="max-w-6xl pb-4">
      <DungeonArt />
      <header className="flex flex-wrap items-end justify-between gap-x-6">
        <div className="flex items-center gap-3">
          <WayOutSideways />
          <h1 className="text-title">Modo Historia</h1>
        </div>
        <ProgressLine />
      </header>
      <Loaded
        read={chapters}
        failure="No pudimos leer la historia"
        skeleton={<p role="status">Cargando historia...</p>}
      >
        {(rows) => <Chapters chapters={rows} />}
      </Loaded>
    </GameRoom>
  )
}
