/*
 * Shows the raffles that the user plays in and those they created, with totals above and a tab for
 * each list. Both lists are read whichever tab is open, because they also feed the totals and the
 * counts on the tabs. `bothReads` joins them for the cards, and the chosen tab picks one of the
 * pair. It also decides what a card carries and what stands in for an empty list. Both buttons for
 * a new raffle open the same dialog.
 */
import { useQuery } from '@tanstack/react-query'
import { Plus, Settings, Ticket } from 'lucide-react'
import { useState } from 'react'
import { Link, useNavigate } from 'react-router'
import { countOf, formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toCents } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Button, buttonClass } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { bothReads } from '@/ui/lists/bothReads'
import { Loaded, partOf } from '@/ui/lists/Loaded'
import { Tabs } from '@/ui/Tabs'
import { CardGrid, LIST_FAILURE, ListHeader, LoadingRaffles, Tallies } from './cards/listParts'
import { RaffleCard } from './cards/RaffleCard'
import { WizardToRoom } from './creation/WizardToRoom'
import { raffleQueries } from './queries'
import type { RaffleListItem } from './records'

/**
 * `MyFigures` takes its props from these names, so a change here changes them too.
 */
type Tab = 'joined' | 'created'

/**
 * A raffle whose numbers are missing counts as 0, just like one without any.
 */
const numbersIn = ({ myNumbers }: RaffleListItem) => myNumbers?.length ?? 0
/**
 * Counts in cents, so that adding up many raffles doesn't gather rounding errors. A raffle for a
 * prize uses the sum recorded as paid; any other multiplies: three numbers at 2.5 Fires make 3 ×
 * 250 = 750 cents.
 */
function investedCentsIn(raffle: RaffleListItem): number {
  // A cancelled raffle gives its buyers their Fires back.
  if (raffle.status === 'cancelled') return 0
  return raffle.mode === 'prize'
    ? toCents(raffle.firesPaid)
    : numbersIn(raffle) * toCents(raffle.entryPriceFire)
}
/**
 * The bare name shows until the list is there. An empty list does get its count, (0).
 */
const withCount = (name: string, raffles?: unknown[]) =>
  raffles ? `${name} (${raffles.length})` : name

/**
 * All raffles that the user plays in. When an answer lacks the user's numbers, the lobby's first
 * page supplies them for the newest raffles.
 */
function useJoined() {
  const joined = useQuery(raffleQueries.participated)
  // False until the first answer has come, so the lobby is asked only once numbers are known to be
  // lacking.
  const lacksNumbers = joined.data?.some(({ myNumbers }) => !myNumbers) ?? false
  const lobby = useQuery({ ...raffleQueries.list({}), enabled: lacksNumbers })
  const inLobby = (code: string) => lobby.data?.raffles.find((raffle) => raffle.code === code)
  // The raffle's own fields are spread last and win, so the lobby only fills in those that are
  // absent. A raffle that isn't on the lobby's page, or whose lobby hasn't answered yet, passes
  // through as it is, and its numbers count as 0 for the time being.
  return partOf(joined, (raffles): RaffleListItem[] =>
    lacksNumbers ? raffles.map((raffle) => ({ ...inLobby(raffle.code), ...raffle })) : raffles,
  )
}

export function MyRafflesPage() {
  const [tab, setTab] = useState<Tab>('joined')
  const dialogs = useDialogPile<{ create: void }>()
  const created = useQuery(raffleQueries.mine)
  const joined = useJoined()
  // A function rather than an element, as the header and the empty list word the same button
  // differently.
  const createButton = (text: string) => (
    <Button icon={<Plus />} onClick={() => dialogs.open('create')}>
      {text}
    </Button>
  )

  // The `key` on the panel makes React build it anew when the tab changes. Without it the
  // `starting:` styles would apply only the first time, and later changes wouldn't slide or fade.
  return (
    <div className="grid grid-cols-1 gap-4">
      <ListHeader title="Mis Rifas" note="Gestiona tus rifas creadas y participaciones">
        {createButton('Nueva Rifa')}
      </ListHeader>
      <MyFigures created={created.data} joined={joined.data} />
      <Tabs
        isEven
        label="Qué rifas ver"
        tabs={[
          { value: 'joined', label: withCount('Participando', joined.data) },
          { value: 'created', label: withCount('Creadas', created.data) },
        ]}
        value={tab}
        onChange={setTab}
      >
        <div
          key={tab}
          className={cx(
            'grid grid-cols-1 gap-3 pt-2 transition-[translate,opacity] duration-200 starting:opacity-0',
            tab === 'joined' ? 'starting:-translate-x-4' : 'starting:translate-x-4',
          )}
        >
          <Loaded
            read={bothReads(joined, created)}
            failure={LIST_FAILURE}
            skeleton={<LoadingRaffles />}
          >
            {(lists) => {
              // The places follow the order of the arguments to `bothReads`: 0 is joined, 1 is
              // created. Swapping them there means swapping them here.
              const raffles = lists[tab === 'joined' ? 0 : 1]
              if (raffles.length > 0) return <MyCards raffles={raffles} tab={tab} />
              return tab === 'joined' ? (
                <NoneJoined />
              ) : (
                <EmptyState
                  icon={<Ticket />}
                  title="No has creado ninguna rifa"
                  action={createButton('Crear Primera Rifa')}
                >
                  Crea tu primera rifa y comienza a ganar
                </EmptyState>
              )
            }}
          </Loaded>
        </div>
      </Tabs>
      <PiledDialog of={dialogs} name="create">
        {(control) => <WizardToRoom {...control} />}
      </PiledDialog>
    </div>
  )
}

function MyFigures({ created, joined }: Partial<Record<Tab, RaffleListItem[]>>) {
  // Gives 0 when there is no list. The tallies therefore test `joined` first, which leaves a
  // figure undefined rather than showing a false 0 while the list loads.
  const sumOf = (count: (raffle: RaffleListItem) => number) =>
    joined?.reduce((sum, raffle) => sum + count(raffle), 0) ?? 0
  const investedCents = sumOf(investedCentsIn)
  const active = created?.filter(({ status }) => status === 'active')
  // Wins are counted among the joined raffles alone, so a raffle that is in both lists counts
  // once.
  const won = joined?.filter(({ isWinner }) => isWinner)
  return (
    <Tallies
      columns="grid-cols-3 md:grid-cols-6"
      tallies={[
        { label: 'Creadas', value: created?.length },
        { label: 'Activas', value: active?.length, colour: 'text-good' },
        { label: 'Participando', value: joined?.length },
        { label: 'Números', value: joined && sumOf(numbersIn) },
        { label: 'Invertido', value: joined && `🔥 ${formatShortAmount(investedCents / 100)}` },
        { label: 'Ganadas', value: won && `🏆 ${won.length}` },
      ]}
    />
  )
}

/**
 * The ribbons overlap the card's upper edge; without `pointer-events-none` they would catch clicks
 * meant for the card.
 */
const RIBBON = 'pointer-events-none absolute -top-3 rounded-full px-2.5 py-0.5 text-note font-bold'

function MyCards({ raffles, tab }: { raffles: RaffleListItem[]; tab: Tab }) {
  const navigate = useNavigate()
  const manageButton = ({ code }: RaffleListItem) => (
    <IconButton
      label="Gestionar rifa"
      icon={<Settings />}
      onClick={() => void navigate(paths.raffle(code))}
    />
  )
  // The winner's ribbon can show in both tabs, that of the numbers only among the joined raffles.
  // They sit on opposite sides, so a raffle that was won can carry both. The button for managing
  // goes only to created raffles.
  return (
    <CardGrid>
      {raffles.map((raffle) => (
        <li key={raffle.id} className="relative mb-1">
          <RaffleCard raffle={raffle} action={tab === 'created' && manageButton(raffle)} />
          {raffle.isWinner && (
            <span className={cx(RIBBON, 'left-4 bg-coin text-on-accent')}>¡GANADOR!</span>
          )}
          {tab === 'joined' && numbersIn(raffle) > 0 && (
            <span className={cx(RIBBON, 'right-4 bg-accent text-on-accent')}>
              {countOf(numbersIn(raffle), 'número')}
            </span>
          )}
        </li>
      ))}
    </CardGrid>
  )
}

/**
 * The action is a link dressed as a button, since it leads to another page, whereas the one for an
 * empty list of created raffles opens a dialog.
 */
const NoneJoined = () => (
  <EmptyState
    icon={<Ticket />}
    title="No estás participando en ninguna rifa"
    action={
      <Link to={paths.raffles} className={buttonClass()}>
        Explorar Rifas
      </Link>
    }
  >
    Explora las rifas activas y participa para ganar
  </EmptyState>
)
