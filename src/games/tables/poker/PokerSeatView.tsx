/*
 * Draws one occupied seat: the avatar with cards and badges around it, then the name and stack,
 * then the current bet. Three flags steer the look: whether the player is in the hand, whether the
 * seat is the viewer's own, and whether the action is on it. Places that come and go are laid over
 * the avatar or have a fixed height, so the seat keeps its size during a hand.
 */
import { formatShortAmount } from '@/core/format'
import { mediaUrl } from '@/core/links/media'
import { toNumber } from '@/core/numbers'
import { Avatar } from '@/ui/Avatar'
import { cx } from '@/ui/cx'
import { PokerCardView } from './PokerCardView'
import type { PokerSeat } from './records'

/**
 * The first item is the name of a field of the seat, and `as const` keeps it exact so that
 * `seat[flag]` type-checks. Each badge has its own corner because one player can hold two of them,
 * such as dealer and small blind when only two play.
 */
const BADGES = [
  ['is_dealer', 'D', 'top-0 -right-4 bg-coin'],
  ['is_small_blind', 'SB', 'bottom-1 -left-4 bg-accent'],
  ['is_big_blind', 'BB', '-right-4 bottom-1 bg-special'],
] as const

export function PokerSeatView({
  seat,
  isCurrentUser,
  isActionOn,
}: {
  seat: PokerSeat
  /**
   * Decides whether the cards are passed on at all. For another player the view gets null and
   * draws backs, even if the seat carries cards.
   */
  isCurrentUser: boolean
  /**
   * Wins over the viewer's own colour on the name plate: one's own seat has the coin border while
   * acting and the green one otherwise. The avatar keeps its own border in both cases.
   */
  isActionOn: boolean
}) {
  // `is_in_hand` switches between two looks: with it the two cards stand behind the avatar,
  // without it the "Fold" veil covers the picture.
  const { username = 'Jugador', is_in_hand, hole_cards } = seat
  return (
    <div
      role="group"
      aria-label={username}
      aria-current={isActionOn}
      className="grid w-19 justify-items-center text-center text-note leading-none @2xl:w-22"
    >
      <div className="relative size-(--avatar)">
        {is_in_hand && (
          <div
            aria-hidden
            className="absolute top-0 left-1/2 flex -translate-x-1/2 gap-[calc(var(--avatar)*0.4)] [--card:calc(var(--avatar)*0.55)] *:first:-rotate-12 *:last:rotate-12"
          >
            {[0, 1].map((place) => (
              <span key={place}>
                <PokerCardView card={isCurrentUser ? hole_cards?.[place] : null} />
              </span>
            ))}
          </div>
        )}
        <div className={cx('relative size-full rounded-full', isActionOn && 'poker-acting')}>
          <Avatar
            name={username}
            src={mediaUrl(seat.avatar_url) || '/default-avatar.png'}
            className={cx('size-full! border-2', isCurrentUser ? 'border-good' : 'border-line')}
          />
          {!is_in_hand && (
            <span className="absolute inset-0.5 grid place-items-center rounded-full bg-veil/70 pb-1 text-[0.6875rem] font-bold">
              Fold
            </span>
          )}
        </div>
        {seat.is_all_in && (
          <span className="absolute -top-1 left-1/2 -translate-x-1/2 rounded-full bg-bad px-1.5 py-0.5 text-[0.625rem] font-extrabold whitespace-nowrap text-veil">
            ALL-IN
          </span>
        )}
        {BADGES.filter(([flag]) => seat[flag]).map(([, text, look]) => (
          <span
            key={text}
            className={cx(
              'absolute z-1 grid size-5 place-items-center rounded-full border border-veil text-[0.625rem] font-extrabold text-veil',
              look,
            )}
          >
            {text}
          </span>
        ))}
      </div>
      <div
        className={cx(
          'relative -mt-2 grid h-8 w-full content-center rounded-[0.625rem] border bg-panel px-1',
          isActionOn ? 'border-coin' : isCurrentUser ? 'border-good' : 'border-line',
        )}
      >
        <span className="truncate leading-tight text-soft">{username}</span>
        <span className="font-extrabold text-coin">{formatShortAmount(seat.stack)}</span>
      </div>
      <div className="h-4">
        {toNumber(seat.current_bet) > 0 && (
          <span className="flex h-4 animate-appear items-center gap-1 rounded-full bg-veil/80 px-1.5 font-bold">
            <span className="poker-chip text-[1rem]" />
            {formatShortAmount(seat.current_bet)}
          </span>
        )}
      </div>
    </div>
  )
}
