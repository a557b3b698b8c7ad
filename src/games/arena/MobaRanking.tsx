/*
 * Shows a ranked list of arena players that can be narrowed by team size and by period. Both
 * choices are local state and the arguments of the ranking query, so changing either one asks for
 * another list. Nothing is sorted here: the rows are shown in the order in which they arrive, and
 * a row's place is its position. The mode also travels down to each row, where it picks the
 * matching counters, while the period matters to the query alone.
 */
import { keepPreviousData, useQuery } from '@tanstack/react-query'
import { ArrowLeft, Globe, Swords, User, Users } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { formatCount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { sameId } from '@/core/wire'
import { Avatar } from '@/ui/Avatar'
import { cx } from '@/ui/cx'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { PageSpinner } from '@/ui/Spinner'
import { arenaQueries, type RankingMode, type RankingPeriod } from './match/queries'
import { ratioOf, TIER_COLOURS } from './match/ranking'
import type { RankedArenaPlayer } from './matchRecords'

/**
 * The parameter has a capital letter because JSX takes a lower-case tag for an HTML element.
 * Narrow screens show the name alone.
 */
const withIcon = (Icon: typeof Globe, name: string) => (
  <>
    <Icon className="size-4 max-sm:hidden" /> {name}
  </>
)
/**
 * Apart from 'all', each value is also the ending of field names in the player's record, such as
 * matches_won_3v3, so a new mode needs those fields too.
 */
const MODES: { value: RankingMode; label: React.ReactNode }[] = [
  { value: 'all', label: withIcon(Globe, 'General') },
  { value: '1v1', label: withIcon(User, '1v1') },
  { value: '3v3', label: withIcon(Users, '3v3') },
  { value: '5v5', label: withIcon(Swords, '5v5') },
]
const PERIODS: { value: RankingPeriod; label: string }[] = [
  { value: 'all', label: 'Todo' },
  { value: 'week', label: 'Semana' },
  { value: 'month', label: 'Mes' },
]

/** The best players of the arena, by team size and period. */
export function MobaRanking() {
  const [mode, setMode] = useState<RankingMode>('all')
  const [period, setPeriod] = useState<RankingPeriod>('all')
  // keepPreviousData leaves the last list on screen while the next one is read. Without it, a
  // choice that hasn't been read yet would bring back the spinner.
  const read = useQuery({
    ...arenaQueries.ranking(mode, period),
    placeholderData: keepPreviousData,
  })
  const userId = useAuth().user?.id
  return (
    <div className="mx-auto grid w-full max-w-4xl grid-cols-1 gap-4">
      <header className="flex items-center gap-3">
        <Link
          to={paths.arena}
          aria-label="Volver"
          className="grid size-11 shrink-0 place-items-center rounded-full border border-line bg-raised text-soft hover:text-ink"
        >
          <ArrowLeft className="size-5" />
        </Link>
        <h1 className="text-title">Ranking Dizurede Zezad</h1>
      </header>
      <div className="grid gap-3 md:grid-cols-2">
        <SegmentedChoice
          label="Modo"
          isLabelHidden
          options={MODES}
          value={mode}
          onChange={setMode}
        />
        <SegmentedChoice
          label="Periodo"
          isLabelHidden
          options={PERIODS}
          value={period}
          onChange={setPeriod}
        />
      </div>
      <Loaded read={read} failure="No pudimos leer el ranking" skeleton={<PageSpinner />}>
        {(players) =>
          players.length === 0 ? (
            <NoRows>No hay jugadores clasificados todavia.</NoRows>
          ) : (
            <ol
              aria-label="Ranking"
              className="divide-y divide-line overflow-hidden rounded-card border border-line bg-panel"
            >
              {players.map((player, index) => (
                <Row
                  key={player.id}
                  {...{ player, mode }}
                  place={index + 1}
                  isOwn={sameId(player.id, userId)}
                />
              ))}
            </ol>
          )
        }
      </Loaded>
    </div>
  )
}

function Row({
  player,
  place,
  mode,
  isOwn,
}: {
  player: RankedArenaPlayer
  /**
   * Counted from 1 in list order, so players with equal ratings still get different places.
   */
  place: number
  mode: RankingMode
  isOwn: boolean
}) {
  const { display_name, username, avatar_url, rating } = player
  // An empty tier counts as missing too, and the same word then picks the colour.
  const tier = player.rank_tier || 'Bronce'
  const name = display_name || username
  // The literal type lets TypeScript check the field names built below. With mode '3v3' the row
  // reads matches_played_3v3, with 'all' plain matches_played.
  const suffix = mode === 'all' ? '' : (`_${mode}` as const)
  // Each entry holds a label, a value and the class that hides it on narrow screens; the rating
  // has none and stays visible. Only matches and wins follow the mode. A rating of 0 is shown as
  // 1000, like a missing one, whereas 0 matches stay 0.
  const figures = [
    ['Rating', formatCount(rating || 1000), ''],
    ['Partidas', formatCount(player[`matches_played${suffix}`] ?? 0), 'max-sm:hidden'],
    ['Victorias', formatCount(player[`matches_won${suffix}`] ?? 0), 'max-sm:hidden'],
    ['K/D', ratioOf(player), 'max-md:hidden'],
  ] as const
  return (
    <li
      className={cx(
        'flex min-h-16 items-center gap-3 px-4 py-3',
        isOwn && 'bg-accent/10 shadow-[inset_3px_0] shadow-accent',
      )}
    >
      <b className="w-7 shrink-0 text-center text-section">{place}</b>
      <Avatar name={name ?? ''} src={avatar_url} />
      <span className="min-w-0 grow">
        <span className="block truncate font-semibold">
          {name} {isOwn && '(Tú)'}
        </span>
        <span className="text-note font-semibold" style={{ color: TIER_COLOURS[tier] }}>
          {tier}
        </span>
      </span>
      <dl className="flex shrink-0 gap-6 text-right">
        {figures.map(([label, value, className]) => (
          <div key={label} className={className}>
            <dt className="text-note text-soft">{label}</dt>
            <dd className="font-bold">{value}</dd>
          </div>
        ))}
      </dl>
    </li>
  )
}
