/*
 * Draws one playing card as an SVG, or a plain back when there is no card. Both get the same
 * animation delay, so a row of cards can appear in sequence whether or not they are known.
 */
import { cx } from '@/ui/cx'
import { SUITS } from './labels'
import type { PokerCard, PokerSuit } from './records'
import './cards.css'

/**
 * Drawn around the point 0,0. The card scales them by 0.66 and moves them to its centre at 50,70:
 * the diamond, from -40 to 40, ends up between 43.6 and 96.4 of the height of 140.
 */
const SHAPES: Record<PokerSuit, string> = {
  hearts: 'M0 37C-44 4-37-31-15-31C-6-31 0-24 0-18C0-24 6-31 15-31C37-31 44 4 0 37Z',
  diamonds: 'M0-40C8-25 19-11 30 0C19 11 8 25 0 40C-8 25-19 11-30 0C-19-11-8-25 0-40Z',
  clubs:
    'M-14 37C-6 32-3 24-3 14C-7 21-13 24-19 24C-28 24-35 17-35 8C-35-1-28-8-19-8C-17-8-15-7.7-13.5-7C-16-10-17-14-17-18C-17-28-9.5-35 0-35C9.5-35 17-28 17-18C17-14 16-10 13.5-7C15-7.7 17-8 19-8C28-8 35-1 35 8C35 17 28 24 19 24C13 24 7 21 3 14C3 24 6 32 14 37Z',
  spades:
    'M-13 37C-7 32-4 24-3 15C-7 22-12 25-18 25C-40 25-38-4 0-38C38-4 40 25 18 25C12 25 7 22 3 15C4 24 7 32 13 37Z',
}

/** A card, or its back without one. It is as wide as the `--card` of its place. */
export function PokerCardView({
  card,
  delay = 0,
}: {
  card?: PokerCard | null
  /** In seconds. */
  delay?: number
}) {
  const style = { animationDelay: `${delay}s` }
  if (!card) return <span className="poker-card poker-back" style={style} />
  const { rank, suit } = card
  // Used twice. The second text is turned by 180 degrees around the centre, which moves its start
  // from 8,36 to 92,104.
  const corner = { x: 8, y: 36, fontSize: 38, fontWeight: 800, letterSpacing: -2 }
  return (
    <svg
      key={rank + suit}
      role="img"
      aria-label={`${rank} de ${SUITS[suit].name}`}
      viewBox="0 0 100 140"
      className={cx('poker-card poker-face', SUITS[suit].isRed && 'poker-red')}
      style={style}
    >
      <text {...corner}>{rank}</text>
      <path d={SHAPES[suit]} transform="translate(50 70) scale(.66)" />
      <text {...corner} transform="rotate(180 50 70)">
        {rank}
      </text>
    </svg>
  )
}
