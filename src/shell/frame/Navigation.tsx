/*
 * Filters a fixed list of main screens by what the user may see, and draws the rest as links,
 * marking the current one by the address. Whatever the frame passes as children follows the links
 * in the same `nav`. `NavigationButton` shares their base classes, so that such an extra lines up
 * with them.
 */
import { Gamepad2, House, ShieldCheck, Store, Ticket, UserRound } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link, useLocation } from 'react-router'
import { paths } from '@/core/links/paths'
import { cx } from '@/ui/cx'

/**
 * The order here is the order on screen. An entry without `needs` is shown to everybody; `as
 * const` keeps the values literal, so the filter's comparison with `store` is checked by type.
 */
const ENTRIES = [
  { label: 'Perfil', path: paths.profile, Icon: UserRound },
  { label: 'Lobby', path: paths.lobby, Icon: House },
  { label: 'Juegos', path: paths.games, Icon: Gamepad2, tourTarget: 'nav-games' },
  { label: 'Rifas', path: paths.raffles, Icon: Ticket, needs: 'store' },
  { label: 'Mercado', path: paths.market, Icon: Store },
  { label: 'Admin', path: paths.admin, Icon: ShieldCheck, needs: 'staff' },
] as const

const ENTRY =
  'flex flex-1 flex-col items-center justify-center gap-1 rounded-field text-[0.6875rem] font-medium transition-colors duration-150 lg:min-h-16 lg:flex-none'

/** A button beside the links to the pages. It opens something that is under way over the page. */
export const NavigationButton = ({
  label,
  title,
  icon,
  onClick,
}: {
  label: string
  /**
   * Replaces the label as the name that a screen reader says: the bingo entry's label is a mere
   * countdown, and its title tells where the button leads.
   */
  title: string
  icon: ReactNode
  onClick: () => void
}) => (
  <button
    type="button"
    aria-label={title}
    title={title}
    className={cx(ENTRY, 'text-accent')}
    onClick={onClick}
  >
    <span aria-hidden className="text-[1.375rem] leading-6">
      {icon}
    </span>
    {label}
  </button>
)

/** Leads to the main screens: a bar at the bottom of a phone, a rail at the side of a desktop. */
export function Navigation({
  isPlatformStaff,
  hasHomeStore,
  children,
}: {
  isPlatformStaff: boolean
  hasHomeStore: boolean
  children: ReactNode
}) {
  const { pathname } = useLocation()
  // Platform staff see all six entries. A user with only a home store gets Rifas but not Admin,
  // and one with neither gets the four that need nothing.
  const entries = ENTRIES.filter(
    (entry) => !('needs' in entry) || isPlatformStaff || (entry.needs === 'store' && hasHomeStore),
  )
  return (
    <nav
      aria-label="Principal"
      className={cx(
        'fixed inset-x-0 bottom-0 z-20 flex h-(--bar-bottom) border-t border-line bg-panel px-1 pb-[env(safe-area-inset-bottom)] max-lg:overflow-x-auto max-lg:overflow-y-hidden sideways:in-data-night:hidden print:hidden',
        'lg:top-(--bar-top) lg:right-auto lg:h-auto lg:w-(--rail) lg:flex-col lg:gap-1 lg:border-t-0 lg:border-r lg:px-2 lg:py-4',
      )}
    >
      {entries.map(({ label, path, Icon, ...entry }) => {
        // Matching by prefix keeps an entry marked on the pages below it. No entry's path may
        // therefore begin with another's, or both would be marked at once.
        const isCurrent = pathname.startsWith(path)
        return (
          <Link
            key={path}
            to={path}
            aria-current={isCurrent ? 'page' : undefined}
            data-tutorial-target={'tourTarget' in entry ? entry.tourTarget : undefined}
            className={cx(
              ENTRY,
              isCurrent ? 'text-accent lg:bg-accent/15' : 'text-faint hover:text-ink',
            )}
          >
            <Icon className="size-6" strokeWidth={1.8} />
            {label}
          </Link>
        )
      })}
      {children}
    </nav>
  )
}
