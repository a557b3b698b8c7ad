/*
 * Supplies the parts that the bingo and raffle pages have in common: a row of figures, a list of
 * games in progress, the card for one game and a guide. The figures fetch their own data from the
 * stats query, whereas the list is handed a read by its page and leaves loading and failure to
 * Loaded. Texts come from the page as well, so the same parts serve both games.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowRight, Check, Flame, type LucideIcon, Trophy, Users } from 'lucide-react'
import type { ReactNode } from 'react'
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { buttonClass } from '@/ui/Button'
import { Card, Section } from '@/ui/Card'
import { hasFailed, Loaded, NoRows, type Read, ReadFailure } from '@/ui/lists/Loaded'
import { publicQueries } from '../queries'
import { Loading } from './PublicPage'
import { Tiles } from './Tiles'

/** Shared by the public pages of bingo and of raffles. */

const figure = (value: number | undefined) => (typeof value === 'number' ? formatCount(value) : '—')

export function GameFigures({
  game,
  Icon,
  labels,
}: {
  /**
   * Picks this game's number out of both activeNow and playedLast30Days, so the name must match
   * the keys used there.
   */
  game: 'bingo' | 'raffles'
  Icon: LucideIcon
  labels: { active: string; played: string }
}) {
  const read = useQuery(publicQueries.stats)
  // A failed read replaces the tiles with a failure notice.
  if (hasFailed(read)) return <ReadFailure read={read} failure="No pudimos cargar las cifras" />
  // Before the data arrives, the empty object makes each figure undefined, so four tiles with
  // dashes hold the place of the numbers.
  const { users, games, prizes } = read.data ?? {}
  // A prize total of 0 becomes undefined here and shows as a dash. The other three figures do show
  // a zero, as figure() tests for a number and not for truthiness.
  const prizeFires = figure(prizes?.distributedLast30Days || undefined)
  return (
    <Tiles
      className="grid-cols-2 md:grid-cols-4"
      tiles={[
        { label: labels.active, Icon, value: figure(games?.activeNow?.[game]) },
        { label: 'Usuarios online', Icon: Users, value: figure(users?.onlineNow) },
        { label: labels.played, Icon: Trophy, value: figure(games?.playedLast30Days?.[game]) },
        { label: 'Premios Fires 30 días', Icon: Flame, value: prizeFires },
      ]}
    />
  )
}

export function LiveGames<Game>({
  read,
  texts,
  children,
}: {
  read: Read<Game[]>
  texts: { title: string; loading: string; empty: string; failure: string }
  /**
   * Handed straight to map, so the element it returns must carry its own key.
   */
  children: (game: Game) => ReactNode
}) {
  // The title stays in place in every state. An empty list counts as a successful read and gets
  // its own text, apart from the failure message.
  return (
    <Section title={texts.title}>
      <Loaded read={read} failure={texts.failure} skeleton={<Loading>{texts.loading}</Loading>}>
        {(games) =>
          games.length === 0 ? (
            <NoRows>{texts.empty}</NoRows>
          ) : (
            <div className="grid grid-cols-1 gap-4 md:grid-cols-2">{games.map(children)}</div>
          )
        }
      </Loaded>
    </Section>
  )
}

export function GameCard({
  title,
  badge,
  link,
  children,
}: {
  title: string
  badge: ReactNode
  /**
   * An internal path for the router's Link, with the words shown on the button.
   */
  link: { to: string; text: string }
  children: ReactNode
}) {
  return (
    <Card className="grid gap-2 lg:p-5">
      <div className="flex items-start justify-between gap-3">
        <h3 className="text-section wrap-anywhere">{title}</h3>
        {badge}
      </div>
      <p className="text-soft wrap-anywhere">{children}</p>
      <Link to={link.to} className={`mt-2 self-end sm:justify-self-start ${buttonClass()}`}>
        {link.text}
        <ArrowRight />
      </Link>
    </Card>
  )
}

interface Points {
  title: string
  /**
   * The texts are used as React keys, so one list can't hold the same text twice.
   */
  points: string[]
}

/**
 * The how points form an ordered list whose visible numbers come from their position, starting at
 * 1, so their order matters. The why points are ticked and unnumbered.
 */
export function GameGuide({ how, why }: { how: Points; why: Points }) {
  return (
    <div className="grid items-start gap-8 md:grid-cols-2 md:gap-4">
      <Section title={how.title}>
        <ol className="grid gap-3">
          {how.points.map((step, index) => (
            <li key={step} className="flex items-center gap-3">
              <span className="tint grid size-8 shrink-0 place-items-center rounded-full font-bold text-accent">
                {index + 1}
              </span>
              {step}
            </li>
          ))}
        </ol>
      </Section>
      <Card className="lg:p-6">
        <Section title={why.title}>
          <ul className="grid gap-3">
            {why.points.map((point) => (
              <li key={point} className="flex gap-3">
                <Check className="mt-0.5 size-5 shrink-0 text-good" />
                {point}
              </li>
            ))}
          </ul>
        </Section>
      </Card>
    </div>
  )
}
