import type { ReactNode } from 'react'

/** One of a few choices that each need a line of explanation. */
export function ChoiceCard({
  label,
  note,
  mark,
  isChosen,
  onClick,
}: {
  label: ReactNode
  note: ReactNode
  /** Shown beside the label of the chosen card. */
  mark?: ReactNode
  isChosen: boolean
  onClick: () => void
}) {
  return (
    <button
      type="button"
      aria-pressed={isChosen}
      onClick={onClick}
      className="grid content-start rounded-field border border-line bg-raised px-3 py-2 text-left text-note transition-colors duration-150 hover:border-faint aria-pressed:border-accent aria-pressed:bg-accent/15"
    >
      <span className="flex items-center justify-between gap-2 font-semibold [&>svg]:size-4 [&>svg]:text-accent">
        {label}
        {isChosen && mark}
      </span>
      <span className="text-soft">{note}</span>
    </button>
  )
}
