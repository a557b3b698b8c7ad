/*
 * Shows one story chapter as a button whose colour, icon and locked look come from the player's
 * status. It holds no state: the parent says whether the chapter is open and hears of a press
 * through `onOpen`.
 */
import { cx } from '@/ui/cx'
import type { StoryChapter } from '../storyRecords'
import { statusLook } from './status'

/**
 * The pictures repeat in turn: indexes 0, 1 and 2 show story-1 to story-3, and index 3 shows
 * story-1 again.
 */
const POSTERS = 3

/** A chapter as a lit poster. The whole poster is one button. */
export function ChapterCard({
  chapter,
  index,
  isOpen,
  onOpen,
}: {
  chapter: StoryChapter
  index: number
  isOpen: boolean
  onOpen: () => void
}) {
  const { colour, Icon } = statusLook(chapter.player_status)
  // A locked poster has `aria-disabled` instead of `disabled`, so it can still take the focus and
  // be read out. Leaving out its click handler is what keeps it shut.
  const isLocked = chapter.player_status === 'locked'
  return (
    <button
      type="button"
      aria-pressed={isOpen}
      aria-disabled={isLocked}
      onClick={isLocked ? undefined : onOpen}
      style={{ borderColor: colour }}
      className={cx(
        'relative isolate flex min-h-38 w-[78%] shrink-0 snap-center flex-col justify-end gap-1 overflow-hidden rounded-card border-2 bg-veil p-4 text-left text-white lg:min-h-48 lg:w-full sideways:w-full',
        isOpen && 'outline-3 outline-accent/40',
      )}
    >
      <img
        src={`/pictures/story-${(index % POSTERS) + 1}.svg`}
        alt=""
        className={cx(
          'absolute inset-0 -z-10 size-full object-cover object-right',
          isLocked && 'opacity-50 grayscale',
        )}
      />
      <span className="absolute inset-0 -z-10 bg-linear-to-r from-veil/85 via-veil/55 to-transparent" />
      <span
        className="mb-auto flex items-center gap-2 text-note font-semibold"
        style={{ color: colour }}
      >
        <Icon className="size-5" />
        {chapter.player_status === 'completed' && 'Completado'}
        {isLocked && <span className="sr-only">Bloqueado</span>}
      </span>
      <span className="max-w-64 text-section">
        <span className="mr-2 text-white/60">{index + 1}</span>
        {chapter.title}
      </span>
      <span className="max-w-48 text-note text-white/85">{chapter.description}</span>
    </button>
  )
}
