/*
 * Draws the table from one state object: the pot and round name, the common cards or the start
 * button, the player's own two cards, and the seats. The board area holds either a running hand
 * or, between hands, the button that deals the next one. Each seat gets the grid area named by
 * `placeOf`, so the seat numbers from the state and the `p0` to `p8` areas of the style sheet must
 * agree.
 */
import { formatShortAmount } from '@/core/format'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { takeLostFocus } from '@/ui/takeLostFocus'
import { titleOfWireName } from './labels'
import { PokerCardView } from './PokerCardView'
import { PokerSeatView } from './PokerSeatView'
import type { PokerHand, PokerSeat, PokerTable } from './records'
import { useStartHand } from './tableWrites'
import './table.css'

/** Which of the nine places a smaller table uses, so that its seats are spread all around. */
const PLACES: Record<number, number[]> = { 2: [0, 4], 4: [0, 2, 4, 6], 6: [0, 1, 2, 4, 6, 7] }
/**
 * Seat 1 of a two-seat table gets place 4, and seat 2 of a four-seat table gets place 4 too. A
 * size that isn't in `PLACES`, such as 9 or 3, uses the seat number itself. A seat number outside
 * the list falls back to place 0, so the grid area always has a valid name.
 */
const placeOf = (seat: number, seats: number) =>
  (PLACES[seats] ?? [0, 1, 2, 3, 4, 5, 6, 7, 8])[seat] ?? 0

/** The table itself: seats, pot, common cards, and the player's own. */
export function Felt({
  code,
  state: { table, seats: known, currentHand: hand },
  ownSeat,
  onSit,
}: {
  code: string
  state: PokerTable
  /**
   * Must be the very object from `state.seats`, not a copy: the seats below are compared with it
   * by `===` to find the player's own.
   */
  ownSeat?: PokerSeat
  /**
   * Gets the seat number as stored, counted from 0, while the spoken label of the button counts
   * from 1.
   */
  onSit: (seatNumber: number) => void
}) {
  const start = useStartHand(code)
  const seats = known ?? []
  // Empty seats are in the list too, so the occupied ones are counted: nine seats with one player
  // give 1, and no button. A visitor without a seat never gets the button, however many are
  // playing.
  const canStart = ownSeat && seats.filter(({ status }) => status === 'occupied').length >= 2
  return (
    <div className="@container mx-auto grid w-full max-w-200 grow items-center xl:mt-auto xl:grow-0 sideways:col-start-1 sideways:row-span-2 sideways:row-start-1">
      <div className="poker-table h-full max-h-144 @2xl:max-h-112.5" data-seats={table.max_seats}>
        <div className="grid justify-items-center self-end pb-1 [grid-area:pot]">
          <p className="text-title whitespace-nowrap">Pot: {formatShortAmount(hand?.total_pot)}</p>
          <p className="min-h-4.5 text-note font-semibold">
            {hand &&
              (hand.current_round === 'preflop' ? 'Pre-Flop' : titleOfWireName(hand.current_round))}
          </p>
        </div>
        <div className="grid h-[calc(var(--board-card)*1.4)] items-center [grid-area:board]">
          {hand && <PokerBoard hand={hand} />}
          {!hand && canStart && (
            <div ref={takeLostFocus} tabIndex={-1} className="outline-none">
              <Button isBusy={start.isRunning} onClick={() => void start.run()}>
                Iniciar Mano
              </Button>
            </div>
          )}
        </div>
        {ownSeat?.is_in_hand && (
          <div
            role="group"
            aria-label="Tus cartas"
            className="relative flex justify-center [--card:var(--own-card)] [grid-area:own]"
          >
            {[0, 1].map((place) => (
              <span key={place} className={place === 0 ? '-rotate-3' : 'rotate-3'}>
                <PokerCardView card={ownSeat.hole_cards?.[place]} delay={place / 10} />
              </span>
            ))}
            {/* The player's cards lie in front of the first seat, so a label says whose they are. */}
            {ownSeat.seat_number !== 0 && (
              <span
                aria-hidden
                className="absolute top-1/2 right-[calc(50%+var(--own-card)+1px)] -translate-y-1/2 rotate-180 rounded-r-lg border border-l-0 border-good bg-panel py-1.5 text-[0.625rem] leading-4 font-semibold whitespace-nowrap [writing-mode:vertical-rl]"
              >
                Tus cartas
              </span>
            )}
          </div>
        )}
        {seats.map((seat) => (
          <div key={seat.id} style={{ gridArea: `p${placeOf(seat.seat_number, table.max_seats)}` }}>
            {seat.status === 'occupied' ? (
              <PokerSeatView
                seat={seat}
                isCurrentUser={seat === ownSeat}
                isActionOn={hand?.action_on_seat === seat.seat_number}
              />
            ) : (
              <button
                type="button"
                aria-label={`Sentarse en el asiento ${(seat.seat_number ?? 0) + 1}`}
                onClick={() => onSit(seat.seat_number)}
                className={cx(
                  'size-16 rounded-full border-2 border-dashed bg-veil/60 text-note font-semibold transition-colors duration-150 hover:border-white @2xl:size-19',
                  ownSeat ? 'border-white/15 text-faint' : 'border-white/50',
                )}
              >
                Sentarse
              </button>
            )}
          </div>
        ))}
      </div>
    </div>
  )
}

/**
 * Always draws five places. A card that isn't dealt yet is undefined or null and shows as a back,
 * so the row keeps its width from pre-flop to river. The delays run from 0 to 0.4 seconds, which
 * turns the places one after another.
 */
function PokerBoard({ hand: { flop_cards: flop, turn_card, river_card } }: { hand: PokerHand }) {
  return (
    <div
      role="group"
      aria-label="Cartas comunitarias"
      className="flex gap-1.5 [--card:var(--board-card)]"
    >
      {[flop?.[0], flop?.[1], flop?.[2], turn_card, river_card].map((card, place) => (
        <PokerCardView key={place} card={card} delay={place / 10} />
      ))}
    </div>
  )
}
