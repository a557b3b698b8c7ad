/*
 * Draws Spanish cards by reference. CardDrawings puts the whole deck into the page once, and the
 * other components point at its drawings by id, so without it they show nothing.
 */
import type { ComponentProps } from 'react'
import { cx } from '@/ui/cx'
import { type CaidaCard, cardName } from '../caidaRecords'
import deck from './spanishDeck.svg?raw'

/**
 * Kept outside the component so that each render passes the same object.
 */
const DECK = { __html: deck }

/**
 * The drawings of all cards, needed once on a page. Not `hidden`, as browsers don't paint gradients
 * from there.
 */
export const CardDrawings = () => (
  <div aria-hidden className="absolute size-0 overflow-hidden" dangerouslySetInnerHTML={DECK} />
)

/**
 * Other SVG props pass through and may replace the attributes set before them, such as the label.
 * The class names are merged instead.
 */
export function SpanishCard({
  suit,
  rank,
  className,
  ...props
}: CaidaCard & ComponentProps<'svg'>) {
  // The 7 of oros uses the drawing with the id sc-oros-7, so suits and ranks must match the ids in
  // the deck file.
  return (
    <svg
      role="img"
      aria-label={cardName({ suit, rank })}
      data-palo={suit}
      data-valor={rank}
      viewBox="0 0 100 161"
      {...props}
      className={cx(
        'w-[var(--card-width,100px)] rounded-[10%/6.2%] shadow-md shadow-veil/50 select-none',
        'transition-transform duration-150 will-change-transform hover:-translate-y-2 hover:scale-105',
        className,
      )}
    >
      <use href={`#sc-${suit}-${rank}`} />
    </svg>
  )
}

/**
 * Hidden from screen readers, so the text beside it must carry the meaning.
 */
export const CardBack = ({ className }: { className: string }) => (
  <svg aria-hidden viewBox="0 0 100 161" className={className}>
    <use href="#sc-back" />
  </svg>
)
