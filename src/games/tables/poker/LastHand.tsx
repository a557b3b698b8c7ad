import { formatShortAmount } from '@/core/format'
import { winnerName } from './labels'
import { PokerCardView } from './PokerCardView'
import type { PokerCard, PokerResult } from './records'

const isSameCard = (one?: PokerCard, other?: PokerCard) =>
  one?.rank === other?.rank && one?.suit === other?.suit

/**
 * How the last hand ended, until the next deal. The table is cleared at once, and the toast names
 * only one amount.
 */
export function LastHand({ winners, board, own }: PokerResult) {
  return (
    <section
      aria-label="Última mano"
      className="grid animate-appear justify-items-center gap-1.5 text-center"
    >
      <ul className="flex flex-wrap justify-center gap-x-4 leading-tight wrap-anywhere">
        {winners?.map((winner, place) => (
          <li key={place}>
            <b>{winnerName(winner)}</b> ganó{' '}
            <b className="text-coin">{formatShortAmount(winner.amount)}</b>
            {winner.hand_name ? ` con ${winner.hand_name}` : ': los demás se retiraron'}
          </li>
        ))}
      </ul>
      <div className="flex flex-wrap items-start justify-center gap-x-3 gap-y-1.5 text-note text-soft [--card:1.875rem] sm:gap-x-4 sm:[--card:2.25rem] sideways:gap-x-3 sideways:[--card:1.5rem]">
        {winners?.map((winner, place) =>
          !winner.cards?.length || isSameCard(winner.cards[0], own?.cards[0]) ? null : (
            <Cards key={place} caption={winnerName(winner)} cards={winner.cards} />
          ),
        )}
        {board?.length > 0 && <Cards caption="Mesa" cards={board} />}
        {own && <Cards caption={`Tú: ${own.hand_name}`} cards={own.cards} />}
      </div>
    </section>
  )
}

const Cards = ({ caption, cards }: { caption: string; cards: PokerCard[] }) => (
  <figure className="grid justify-items-center">
    <div className="flex gap-1">
      {cards.map((card, place) => (
        <PokerCardView key={place} card={card} />
      ))}
    </div>
    {/* The name is as wide as its cards, so that a phone shows all cards in one row. */}
    <figcaption className="w-0 min-w-full leading-tight wrap-anywhere">{caption}</figcaption>
  </figure>
)
