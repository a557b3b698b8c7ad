/*
 * Shows the cards on the table and lets taken ones stay until their animation ends. The cards
 * passed in are the truth, while the drawn ones also include those on their way out.
 */
import { type CSSProperties, useState } from 'react'
import { type CaidaCard, cardName } from '../caidaRecords'
import { SpanishCard } from './SpanishCard'

/**
 * Compares by name, as the same card may come as another object in a later answer.
 */
const isAmong = (cards: CaidaCard[], card: CaidaCard) =>
  cards.some((other) => cardName(other) === cardName(card))

/** The cards face up. They shrink to fit, and a card that is taken fades out. */
export function TableCards({ cards }: { cards: CaidaCard[] }) {
  const [drawn, setDrawn] = useState(cards)
  const fresh = cards.filter((card) => !isAmong(drawn, card))
  // Set while rendering, so a new card appears without a frame of delay. This can't loop: in the
  // next render the card is among the drawn ones.
  if (fresh.length > 0) setDrawn([...drawn, ...fresh])
  const count = Math.max(1, drawn.length)
  // Two rows at most, and room for at least two cards in a row: 1 card gives 2, 3 give 2, 5 give 3
  // and 8 give 4.
  const inRow = count <= 4 ? Math.max(2, Math.ceil(count / 2)) : Math.ceil(count / 2)

  return (
    <div className="caida-middle">
      <ul
        aria-label="Cartas en la mesa"
        style={{ '--count': count, '--in-row': inRow } as CSSProperties}
      >
        {drawn.map((card) => {
          // The end of an animation removes a card only if it is taken, so the end of its entrance
          // leaves it in place. A card that returns before its removal stays.
          const isTaken = !isAmong(cards, card)
          // The tilt depends on the rank alone, so it stays the same between renders, from -4 to 4
          // degrees: rank 7 gives 35 % 9 - 4 = 4.
          return (
            <li
              key={cardName(card)}
              aria-hidden={isTaken}
              style={{ rotate: `${((card.rank * 5) % 9) - 4}deg` }}
              onAnimationEnd={() => isTaken && setDrawn((all) => all.filter((one) => one !== card))}
            >
              <SpanishCard suit={card.suit} rank={card.rank} />
            </li>
          )
        })}
      </ul>
    </div>
  )
}
