/*
 * Shows the player's own cards as a row of buttons and reports a click to the caller. It keeps no
 * state: whether a card may be played is decided in onPlay, and the look follows from isMyTurn and
 * sentCard.
 */
import { useRef } from 'react'
import { cx } from '@/ui/cx'
import { type CaidaCard, cardName } from '../caidaRecords'
import { SpanishCard } from './SpanishCard'

export function Hand({
  cards,
  isMyTurn,
  sentCard,
  onPlay,
}: {
  /**
   * Each card must occur once, as its name is the key.
   */
  cards: CaidaCard[]
  isMyTurn: boolean
  /**
   * Must be the same object as the one in cards, since it is compared by identity. That card is
   * raised while it waits for an answer.
   */
  sentCard?: CaidaCard
  onPlay: (card: CaidaCard) => void
}) {
  // The group can take the focus from code, but is no stop for the Tab key.
  const hand = useRef<HTMLDivElement>(null)
  return (
    <div
      ref={hand}
      role="group"
      aria-label="Tu mano"
      tabIndex={-1}
      className="no-scrollbar -mx-2 -mt-3 flex h-47 shrink-0 sideways:col-start-2 sideways:row-start-2 sideways:mx-0 sideways:self-center items-end justify-center-safe gap-2 overflow-x-auto px-1 pb-1.5 outline-none"
    >
      {cards.map((card) => (
        <button
          key={cardName(card)}
          type="button"
          aria-busy={card === sentCard}
          className="shrink-0 animate-appear rounded-[10px] transition-transform duration-150 will-change-transform aria-busy:-translate-y-3"
          onClick={() => {
            // Takes the focus from the card, which disappears: the keyboard begins at the top of
            // the page otherwise.
            if (isMyTurn) hand.current?.focus({ preventScroll: true })
            // Called out of turn too, so that the caller can explain why nothing is played.
            onPlay(card)
          }}
        >
          <SpanishCard
            suit={card.suit}
            rank={card.rank}
            className={cx(isMyTurn ? 'ring-3 ring-coin' : 'opacity-85 grayscale-30')}
          />
        </button>
      ))}
    </div>
  )
}
