/*
 * Draws a game as a large button that leads to its page. Background, shade and text are layers in
 * one stacking context: the picture or icon lies at the back, a gradient darkens the left side
 * over it, and the text stands on top. The caller supplies all texts, and the poster itself loads
 * nothing.
 */
import { DoorOpen, Users } from 'lucide-react'
import { useNavigate } from 'react-router'
import { buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import './poster.css'

/**
 * Only the three texts are required. The rest have a default or leave a part out.
 */
interface GamePosterProps {
  name: string
  description: string
  /**
   * Finished text, shown as it is beside the icon of people.
   */
  players: string
  /**
   * Missing or 0 hides the line about active rooms.
   */
  active_rooms?: number
  /**
   * Styled as a button but only a span, as a button can't contain another one.
   */
  action?: string
  /** Without an address, the poster leads nowhere. */
  to?: string
  /** The name of one of our drawings. Without one, the icon is shown. */
  picture?: string
  /**
   * Ignored when there is a picture. If it is missing or empty, a gamepad is shown.
   */
  icon?: string
  /**
   * Written to a data attribute, by which the poster can be found in the page.
   */
  tourTarget?: string
  /**
   * Changes the border and the action label to the fire colour.
   */
  isFiery?: boolean
}

/** A game as a lit poster. The whole poster is one button. */
export function GamePoster(props: GamePosterProps) {
  const { name, description, players, active_rooms = 0, action = 'Jugar Ahora' } = props
  const { to, picture, icon, tourTarget, isFiery } = props
  const navigate = useNavigate()
  // The content is made of spans, as HTML allows no block elements in a button. The picture has an
  // empty alt text because the name is already in the button. The gradient comes after the picture
  // in the markup: both have the same z-index, so the order decides which covers the other.
  return (
    <button
      type="button"
      data-tutorial-target={tourTarget}
      onClick={() => to && void navigate(to)}
      className={cx(
        'game-poster relative isolate flex min-h-50 animate-rise flex-col items-start gap-1 overflow-hidden rounded-card border bg-veil p-4 text-left text-white transition-[scale] duration-200 [--rise:20px] hover:scale-102 lg:min-h-76 lg:p-6',
        isFiery ? 'border-fire' : 'border-line',
      )}
    >
      {picture ? (
        <img
          src={`/pictures/${picture}.svg`}
          alt=""
          className="absolute inset-0 -z-10 size-full object-cover object-right max-[23.5rem]:object-[55%]"
        />
      ) : (
        <span aria-hidden className="absolute top-1/2 right-8 -z-10 -translate-y-1/2 text-[5rem]">
          {icon || '🎮'}
        </span>
      )}
      <span className="absolute inset-0 -z-10 bg-linear-to-r from-veil/85 via-veil/45 via-40% to-transparent to-65%" />
      <span className="max-w-52 text-title lg:max-w-64 lg:text-[2rem]">{name}</span>
      <span className="max-w-34 grow text-note text-white/85 lg:max-w-52 lg:text-body">
        {description}
      </span>
      <span className="mt-2 mb-1 flex gap-3 text-note font-semibold *:flex *:items-center *:gap-1.5 [&_svg]:size-4">
        <span>
          <Users /> {players}
        </span>
        {active_rooms > 0 && (
          <span className="text-good">
            <DoorOpen /> {active_rooms} activas
          </span>
        )}
      </span>
      <span className={cx(buttonClass(), isFiery && 'bg-fire!')}>{action}</span>
    </button>
  )
}
