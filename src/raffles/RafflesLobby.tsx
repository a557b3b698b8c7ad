/*
 * Lays out the list of raffles with its search, filters, calendar, figures and dialogs.
 * `useRaffleList` supplies the filters and the read; the search field, `Filters` and `Results` all
 * work on that one object. This component's own state is only the chosen view and which optional
 * parts are shown. The figures and the calendar draw from the same page of data and have nothing
 * to show before it arrives.
 */
import {
  CalendarDays,
  CircleHelp,
  LayoutGrid,
  List,
  ListFilter,
  Plus,
  RefreshCw,
} from 'lucide-react'
import { useState } from 'react'
import { formatCount, formatShortAmount } from '@/core/format'
import { toNumber } from '@/core/numbers'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { SearchField } from '@/ui/fields/SearchField'
import { IconButton } from '@/ui/IconButton'
import { ListHeader, Tallies } from './cards/listParts'
import { WizardToRoom } from './creation/WizardToRoom'
import { Calendar } from './lobby/Calendar'
import { Filters } from './lobby/Filters'
import { type ListView, Results } from './lobby/Results'
import { useRaffleList } from './lobby/useRaffleList'
import type { RaffleListPage } from './records'

/**
 * The dynamic import lets the help load apart from the lobby; `then` picks the named export for
 * `lazyPart`.
 */
const LobbyHelp = lazyPart(() => import('./lobby/LobbyHelp').then((m) => m.LobbyHelp))

export function RafflesLobby() {
  const list = useRaffleList()
  // Neither dialog takes any data, hence `void`; what each name shows is set by its `PiledDialog`
  // at the end of the markup.
  const dialogs = useDialogPile<{ create: void; help: void }>()
  // Lives only in this component, so a new mount starts with the grid again.
  const [view, setView] = useState<ListView>('grid')
  // Filters stay in the address while a raffle is open. If any are set on return, their fields are
  // shown.
  const [hasFilters, setHasFilters] = useState(list.isFiltered)
  // Like `hasFilters`, this only shows or hides a part: the chips flip these flags and touch no
  // filter. The calendar can be switched on before the page has loaded, and then appears once
  // `data` arrives.
  const [hasCalendar, setHasCalendar] = useState(false)
  // `isRefetching` both spins the refresh icon and disables its button, so repeated presses don't
  // start a second read.
  const { data, isRefetching, refetch } = list.read

  return (
    <div className="grid grid-cols-1 gap-3 sm:gap-4">
      <ListHeader
        title="Rifas Activas"
        note="Participa en rifas emocionantes y gana increíbles premios"
      >
        <Button
          look="quiet"
          icon={<CircleHelp />}
          className="max-sm:px-3"
          onClick={() => dialogs.open('help')}
        >
          Cómo crear rifas
        </Button>
        <Button icon={<Plus />} className="max-sm:px-3" onClick={() => dialogs.open('create')}>
          Crear Rifa
        </Button>
      </ListHeader>
      <PageFigures page={data} />

      <div className="flex flex-wrap gap-1.5 sm:gap-2">
        <SearchField
          label="Buscar rifas"
          placeholder="Buscar por nombre o código..."
          value={list.filters.search}
          onChange={list.searchFor}
          className="grow basis-full md:basis-0"
        />
        <Chip
          isChosen={hasFilters}
          icon={<ListFilter />}
          className="max-sm:px-3"
          onClick={() => setHasFilters(!hasFilters)}
        >
          Filtros
        </Chip>
        <IconButton
          label="Ver como tarjetas"
          icon={<LayoutGrid />}
          aria-pressed={view === 'grid'}
          onClick={() => setView('grid')}
        />
        <IconButton
          label="Ver como lista"
          icon={<List />}
          aria-pressed={view === 'list'}
          onClick={() => setView('list')}
        />
        <Chip
          isChosen={hasCalendar}
          icon={<CalendarDays />}
          aria-label="Calendario"
          className="max-sm:px-3"
          onClick={() => setHasCalendar(!hasCalendar)}
        >
          <span>
            Cal<span className="max-sm:hidden">endario</span>
          </span>
        </Chip>
        <IconButton
          label="Actualizar"
          icon={<RefreshCw className={isRefetching ? 'animate-spin' : undefined} />}
          disabled={isRefetching}
          className="ml-auto"
          onClick={() => void refetch()}
        />
      </div>
      {hasFilters && <Filters list={list} />}

      <Results list={list} view={view} onCreate={() => dialogs.open('create')} />
      {hasCalendar && data && <Calendar raffles={data.raffles} />}

      <PiledDialog of={dialogs} name="help">
        {(control) => <LobbyHelp {...control} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="create">
        {(control) => <WizardToRoom {...control} />}
      </PiledDialog>
    </div>
  )
}

/** The number of raffles counts all pages, the other figures only the page on screen. */
function PageFigures({ page }: { page?: RaffleListPage }) {
  // Before the page arrives this returns undefined rather than zero, which keeps an unknown figure
  // apart from an empty one. `toNumber` comes before the addition because a string would make +
  // join texts. Raffles with 3, 4 and 5 participants give 12, which is then formatted; a page
  // without `raffles` gives 0.
  const sumOf = (field: 'participants' | 'potFires' | 'potCoins') =>
    page &&
    formatShortAmount(
      (page.raffles ?? []).reduce((sum, raffle) => sum + toNumber(raffle[field]), 0),
    )
  return (
    <Tallies
      columns="grid-cols-[repeat(auto-fit,minmax(6.5ch,1fr))]"
      tallies={[
        { label: 'Rifas Activas', value: page && formatCount(page.total) },
        { label: 'Participantes', value: sumOf('participants') },
        { label: 'Pote Total 🔥', value: sumOf('potFires'), colour: 'text-fire' },
        { label: 'Pote Total 🪙', value: sumOf('potCoins'), colour: 'text-coin' },
      ]}
    />
  )
}
