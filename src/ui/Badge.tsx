import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { cx } from './cx'

export type Tone = 'neutral' | 'accent' | 'good' | 'warning' | 'bad' | 'special'

const COLOURS: Record<Tone, string> = {
  neutral: 'text-soft',
  accent: 'text-accent',
  good: 'text-good',
  warning: 'text-coin',
  bad: 'text-bad',
  special: 'text-special',
}

/** A thing's state, in a word or two. */
export function Badge({
  tone = 'neutral',
  isTyped = false,
  children,
}: {
  tone?: Tone
  /** For text that a user has typed: it may be long, so it wraps. */
  isTyped?: boolean
  children: ReactNode
}) {
  return (
    <span
      className={cx(
        'tint inline-flex items-center gap-1.5 px-2.5 py-1 text-note font-semibold [&>svg]:shrink-0',
        isTyped ? 'rounded-[0.8125rem] wrap-anywhere' : 'rounded-full whitespace-nowrap',
        COLOURS[tone],
      )}
    >
      {children}
    </span>
  )
}

const ICONS = {
  neutral: Info,
  accent: Info,
  good: CircleCheck,
  warning: TriangleAlert,
  bad: CircleAlert,
  special: Info,
}

/** Something to know before going on, in a sentence or two. */
export function Notice({
  tone = 'accent',
  title,
  children,
}: {
  tone?: Tone
  title?: ReactNode
  children?: ReactNode
}) {
  const Icon = ICONS[tone]
  return (
    <div className={cx('tint flex gap-3 rounded-field p-4', COLOURS[tone])}>
      <Icon className="mt-0.5 size-5 shrink-0" />
      <div className="min-w-0 text-ink">
        {title && <div className="font-semibold">{title}</div>}
        {children}
      </div>
    </div>
  )
}
