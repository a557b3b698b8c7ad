/*
 * Builds the poker lobby: a banner, overall statistics, ways to create or join a table, the
 * filtered table list and the rules. Typing a code and pressing a listed table both end in the
 * same navigation to the table's page. The create dialog is loaded apart from the lobby and opened
 * through the dialog pile. Statistics and the table list each run their own query, so one can fail
 * or wait without holding back the other.
 */
import { useQuery } from '@tanstack/react-query'
import { ArrowLeft, Plus, RefreshCw, Spade } from 'lucide-react'
import { useState } from 'react'
import { Link, useNavigate } from 'react-router'
import { formatShortAmount } from '@/core/format'
import { paths } from '@/core/links/paths'
import { toNumber } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { JoinByCode } from '@/games/rooms/JoinByCode'
import { RoomList } from '@/games/rooms/RoomList'
import { Button, buttonClass } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Figure } from '@/ui/FigureCard'
import { IconButton } from '@/ui/IconButton'
import { FilterChoice } from '@/ui/lists/FilterChoice'
import { BalanceChip } from './poker/BalanceChip'
import { STRUCTURES } from './poker/labels'
import { PokerCardView } from './poker/PokerCardView'
import { PokerTableCard, TABLE_CARD_PX } from './poker/PokerTableCard'
import { NO_FILTERS, pokerQueries } from './poker/queries'
import type { PokerCard } from './poker/records'

/**
 * Loaded as a separate chunk. The module exports the component by name, so the import is mapped to
 * that export.
 */
const PokerCreateTableModal = lazyPart(() =>
  import('./poker/PokerCreateTableModal').then((m) => m.PokerCreateTableModal),
)

export function PokerLobby() {
  const navigate = useNavigate()
  // The pile maps each dialog's name to the value it is opened with. 'create' takes none, hence
  // void.
  const dialogs = useDialogPile<{ create: void }>()
  // Navigation may return a promise, and void marks it as deliberately not awaited. Both
  // JoinByCode and the table list receive this function, so a change here affects both ways in.
  const open = (code: string) => void navigate(paths.pokerTable(code))
  return (
    <div className="grid grid-cols-1 gap-4">
      <div className="flex flex-wrap items-center justify-end gap-2">
        <Link to={paths.games} className={`${buttonClass({ look: 'quiet' })} mr-auto px-4!`}>
          <ArrowLeft /> Volver
        </Link>
        <BalanceChip currency="coins" />
        <BalanceChip currency="fires" />
      </div>
      <Banner />
      <Statistics />
      <div className="grid gap-3 sm:grid-cols-[auto_minmax(0,22rem)] sm:justify-between">
        <Button icon={<Plus />} onClick={() => dialogs.open('create')}>
          Crear Mesa
        </Button>
        <JoinByCode takesLetters placeholder="Código de mesa..." onJoin={open} />
      </div>
      <Tables onJoin={open} />
      <Rules />
      <PiledDialog of={dialogs} name="create">
        {(control) => <PokerCreateTableModal {...control} />}
      </PiledDialog>
    </div>
  )
}

/**
 * Decoration for the banner, hidden from screen readers there. The suit serves as the React key,
 * so no two cards here may share one.
 */
const BANNER_CARDS: PokerCard[] = [
  { rank: 'A', suit: 'spades' },
  { rank: 'K', suit: 'hearts' },
  { rank: 'Q', suit: 'diamonds' },
  { rank: 'J', suit: 'clubs' },
]

/**
 * The cards get rising delays from their position: 0, 0.1, 0.2 and 0.3. Their size comes from the
 * --card variable set on the wrapper, which grows from 2.5rem to 4rem on large screens.
 */
const Banner = () => (
  <header className="poker-banner flex flex-wrap items-center justify-between gap-3 rounded-card p-5 text-white lg:px-8">
    <div>
      <h1 className="flex items-center gap-2 text-title lg:text-figure">
        <Spade className="poker-rocking size-[1em] fill-current" /> Texas Hold'em
      </h1>
      <p className="mt-1">¡Demuestra tu habilidad en las mesas de poker!</p>
    </div>
    <div aria-hidden className="flex gap-2 [--card:2.5rem] lg:[--card:4rem]">
      {BANNER_CARDS.map((card, place) => (
        <PokerCardView key={card.suit} card={card} delay={place / 10} />
      ))}
    </div>
  </header>
)

function Statistics() {
  // Loading and failure aren't shown: without data the component returns null, and the rest of the
  // lobby stays usable.
  const { data: stats } = useQuery(pokerQueries.stats())
  // With no hands played the whole card is left out, rather than showing a row of zeros. The count
  // goes through toNumber before the comparison, so the test is made on a number.
  if (!stats || toNumber(stats.total_hands_played) <= 0) return null
  // Each entry is label, value and an optional colour class. The two hand counts have no third
  // element, so their colour is undefined. The label is also the React key and must stay unique.
  const figures = [
    ['Manos Ganadas', formatShortAmount(stats.total_hands_won)],
    ['Manos Jugadas', formatShortAmount(stats.total_hands_played)],
    ['Ganado (Coins)', `+${formatShortAmount(stats.total_won_coins)}`, 'text-coin'],
    ['Ganado (Fires)', `+${formatShortAmount(stats.total_won_fires)}`, 'text-fire'],
  ] as const
  return (
    <Card className="grid grid-cols-4 gap-2 max-md:p-3!">
      {figures.map(([label, value, colour]) => (
        <Figure
          key={label}
          label={label}
          value={<span className="text-section md:text-title">{value}</span>}
          colour={colour}
        />
      ))}
    </Card>
  )
}

/**
 * Each value is stored unchanged as the currency_type filter, so it has to be a currency name that
 * the table query understands.
 */
const CURRENCIES = [
  { value: 'coins', label: 'Solo Monedas' },
  { value: 'fires', label: 'Solo Fuegos' },
]

function Tables({ onJoin }: { onJoin: (code: string) => void }) {
  // The filters live here and not in PokerLobby, so changing one re-renders the list without the
  // banner or the statistics. They start again from NO_FILTERS when the lobby is mounted anew.
  const [filters, setFilters] = useState(NO_FILTERS)
  // The query options are built from the current filters on each render, so choosing a filter is
  // enough to change what is read. The refresh button repeats the read with the filters as they
  // stand.
  const read = useQuery(pokerQueries.tables(filters))
  // Produces the props that both FilterChoice controls share, for the filter of the given name.
  // The same text serves as the control's label and as its choice for "all".
  const filter = (name: keyof typeof filters, label: string) => ({
    label,
    allLabel: label,
    value: filters[name],
    // The copy keeps the other filter: with currency_type already 'coins', picking a betting
    // structure changes that field alone. Leaving out the spread would drop the currency.
    onChange: (value: string) => setFilters({ ...filters, [name]: value }),
  })
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <span className="text-soft">Filtros:</span>
        <FilterChoice options={CURRENCIES} {...filter('currency_type', 'Todas las monedas')} />
        <FilterChoice
          options={STRUCTURES}
          {...filter('betting_structure', 'Todas las estructuras')}
        />
        <IconButton label="Actualizar" icon={<RefreshCw />} onClick={() => void read.refetch()} />
      </div>
      <RoomList
        read={read}
        label="Mesas"
        failure="No pudimos leer las mesas"
        cardPx={TABLE_CARD_PX}
        empty={
          <EmptyState icon={<Spade />} title="No hay mesas disponibles">
            ¡Sé el primero en crear una!
          </EmptyState>
        }
      >
        {(table) => <PokerTableCard {...{ table, onJoin }} />}
      </RoomList>
    </>
  )
}

/**
 * The headings are the object's keys and appear in the order written here, because Object.entries
 * keeps the insertion order of such text keys. Both headings and lines are used as React keys, so
 * a line must not be repeated under the same heading.
 */
const RULES = {
  'Estructura del juego:': [
    '• Cada jugador recibe 2 cartas privadas',
    '• 5 cartas comunitarias se revelan en 3 etapas',
    '• Forma la mejor mano de 5 cartas',
    '• El ganador se lleva el pozo',
  ],
  'Clasificación de manos:': [
    '🏆 Escalera Real • Escalera de Color • Poker',
    '⭐ Full House • Color • Escalera',
    '📈 Trío • Doble Par • Par • Carta Alta',
  ],
}

const Rules = () => (
  <Card className="grid gap-3 md:grid-cols-2">
    <h2 className="col-span-full text-section">Reglas del Texas Hold'em</h2>
    {Object.entries(RULES).map(([heading, lines]) => (
      <section key={heading}>
        <h3 className="font-semibold">{heading}</h3>
        <ul className="text-soft">
          {lines.map((line) => (
            <li key={line}>{line}</li>
          ))}
        </ul>
      </section>
    ))}
  </Card>
)
