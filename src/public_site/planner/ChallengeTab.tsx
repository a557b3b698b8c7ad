/*
 * Draws the 20-day challenge as one card for each day, below four totals. `CHALLENGE` gives the
 * fixed content of a day and `progress` the checks made for it, and the two are joined by the
 * day's index. No card keeps checks in state: a click builds a full new `DayProgress` and sends it
 * up with the index, and the new props then redraw the card. `Stories` reports just its own part,
 * which the day card merges into the rest.
 */
import { CalendarCheck, ChevronDown, Clapperboard, Images, TrendingUp } from 'lucide-react'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { cx } from '@/ui/cx'
import { Checkbox } from '@/ui/fields/Toggles'
import {
  CHALLENGE,
  type ChallengeProgress,
  type DayProgress,
  isDayComplete,
  STORIES,
  storiesDone,
} from './challenge'
import { IconStat } from './IconStat'
import type { PlanFigures } from './plan'

/**
 * `checks` replaces the whole entry of that day, so a caller must copy the checks that it doesn't
 * change.
 */
type OnChange = (index: number, checks: DayProgress) => void

export function ChallengeTab({
  progress,
  figures,
  onChange,
}: {
  progress: ChallengeProgress
  figures: PlanFigures
  onChange: OnChange
}) {
  return (
    <>
      <div className="grid grid-cols-2 gap-2 sm:gap-4 md:grid-cols-4">
        <IconStat icon={<CalendarCheck />} label="Días OK" value={figures.daysComplete} />
        <IconStat icon={<Clapperboard />} label="Reels" value={figures.reels} />
        <IconStat icon={<Images />} label="Carruseles" value={figures.carousels} />
        <IconStat icon={<TrendingUp />} label="Progreso" value={`${figures.challengeRate}%`} />
      </div>
      <div className="grid grid-cols-[repeat(auto-fill,minmax(min(17rem,100%),1fr))] gap-4">
        {CHALLENGE.map((_, index) => {
          // Progress can come from storage and lack a day. Such a day gets no card, while the
          // others keep their own index and number.
          const checks = progress[index]
          return checks ? <ChallengeDayCard key={index} {...{ index, checks, onChange }} /> : null
        })}
      </div>
    </>
  )
}

function ChallengeDayCard({
  index,
  checks,
  onChange,
}: {
  index: number
  checks: DayProgress
  onChange: OnChange
}) {
  // The index comes from mapping over `CHALLENGE`, so the entry exists. It counts from 0 and the
  // title from 1: index 2 is "Día 3", a carousel day.
  const day = CHALLENGE[index]!
  const isCarousel = day.type === 'carousel'
  const title = `Día ${index + 1}`
  // Builds the props that tie one checkbox to one flag. The flag names are spelled out because
  // `stories` is a record and not a boolean, so it can't be toggled this way.
  const check = (flag: 'reel' | 'carousel' | 'listSent') => ({
    checked: checks[flag] ?? false,
    // The other checks are copied first and the flag is written last, so the new value wins over
    // the old one.
    onChange: (isOn: boolean) => onChange(index, { ...checks, [flag]: isOn }),
  })
  return (
    <Card
      role="group"
      aria-label={title}
      className={cx('pb-2', isDayComplete(day, checks) && 'border-good! ring-1 ring-good')}
    >
      <div className="flex items-center gap-3">
        <span
          className={cx(
            'tint grid size-10 place-items-center rounded-field *:size-5',
            isCarousel ? 'text-special' : 'text-accent',
          )}
        >
          {isCarousel ? <Images /> : <Clapperboard />}
        </span>
        <div>
          <h3 className="font-bold">{title}</h3>
          <p className="text-note text-soft">{`${day.day} ${day.date}`}</p>
        </div>
      </div>
      <p className="my-3 font-medium sm:min-h-[2lh]">"{day.content}"</p>
      <Checkbox label="Publicado (IG/TikTok)" {...check('reel')} />
      {isCarousel && <Checkbox label="Carrusel (IG/TikTok)" {...check('carousel')} />}
      <Stories checks={checks} onChange={(stories) => onChange(index, { ...checks, stories })} />
      <Checkbox label="Lista enviada al grupo" {...check('listSent')} />
    </Card>
  )
}

function Stories({
  checks,
  onChange,
}: {
  checks: DayProgress
  onChange: (stories: DayProgress['stories']) => void
}) {
  // Counted anew at each render, so the number in the summary follows the chips. The badge takes
  // the accent colour at 4 of 4, the same count that `isDayComplete` asks for.
  const done = storiesDone(checks)
  return (
    <details className="group">
      <summary className="flex min-h-11 items-center gap-3">
        <span
          className={cx(
            'grid size-6 place-items-center rounded-lg text-note font-bold',
            done === STORIES.length ? 'bg-accent text-on-accent' : 'bg-raised text-soft',
          )}
        >
          {done}
        </span>
        <span className="flex-1">Historias (4 requeridas)</span>
        <ChevronDown className="size-5 text-faint transition-[rotate] group-open:rotate-180" />
      </summary>
      <div className="grid grid-cols-2 gap-2 py-1">
        {STORIES.map((story, place) => {
          // Stored checks may lack the stories or one of them, which counts as not done. The click
          // then writes the opposite of what is shown; spreading missing stories is harmless and
          // starts a new record.
          const isSet = checks.stories?.[story] ?? false
          return (
            <Chip
              key={story}
              isChosen={isSet}
              className="justify-center"
              onClick={() => onChange({ ...checks.stories, [story]: !isSet })}
            >
              Story {place + 1}
            </Chip>
          )
        })}
      </div>
    </details>
  )
}
