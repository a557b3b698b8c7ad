import { Plus, Ticket } from 'lucide-react'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { CardGrid, LIST_FAILURE, LoadingRaffles } from '../cards/listParts'
import { RaffleCard } from '../cards/RaffleCard'
import type { Raffle } from '../records'
import type { RaffleList } from './useRaffleList'

export type ListView = 'grid' | 'list'

const MOST_PAGE_BUTTONS = 5

export function Results({
  list: { read, page, updateFilter },
  view,
  onCreate,
}: {
  list: RaffleList
  view: ListView
  onCreate: () => void
}) {
  const turnTo = (next: number) => {
    updateFilter('page', next)
    window.scrollTo(0, 0)
  }
  return (
    <Loaded read={read} failure={LIST_FAILURE} skeleton={<LoadingRaffles />}>
      {({ raffles, totalPages }) => {
        if (raffles.length > 0) {
          return (
            <>
              {view === 'grid' ? <Cards raffles={raffles} /> : <Rows raffles={raffles} />}
              {totalPages > 1 && <Pages {...{ page, totalPages, turnTo }} />}
            </>
          )
        }
        return read.isPlaceholderData ? <LoadingRaffles /> : <NoRaffles onCreate={onCreate} />
      }}
    </Loaded>
  )
}

const Cards = ({ raffles }: { raffles: Raffle[] }) => (
  <CardGrid>
    {raffles.map((raffle, place) => (
      <li key={raffle.id}>
        <RaffleCard raffle={raffle} variant={place === 0 ? 'featured' : 'default'} />
      </li>
    ))}
  </CardGrid>
)

const Rows = ({ raffles }: { raffles: Raffle[] }) => (
  <ul aria-label="Rifas" className="appear-in-turn grid grid-cols-1 gap-2">
    {raffles.map((raffle) => (
      <li key={raffle.id}>
        <RaffleCard raffle={raffle} variant="compact" />
      </li>
    ))}
  </ul>
)

const NoRaffles = ({ onCreate }: { onCreate: () => void }) => (
  <EmptyState
    icon={<Ticket />}
    title="No hay rifas disponibles"
    action={
      <Button icon={<Plus />} onClick={onCreate}>
        Crear Primera Rifa
      </Button>
    }
  >
    Sé el primero en crear una rifa emocionante
  </EmptyState>
)

function Pages({
  page,
  totalPages,
  turnTo,
}: {
  page: number
  totalPages: number
  turnTo: (page: number) => void
}) {
  const numbers = Array.from({ length: Math.min(MOST_PAGE_BUTTONS, totalPages) }, (_, n) => n + 1)
  return (
    <nav aria-label="Páginas" className="flex flex-wrap justify-center gap-2">
      <Button look="quiet" disabled={page <= 1} onClick={() => turnTo(page - 1)}>
        Anterior
      </Button>
      <span className="flex justify-center gap-2 max-sm:order-first max-sm:w-full">
        {numbers.map((number) => (
          <Button
            key={number}
            look={number === page ? 'main' : 'quiet'}
            aria-current={number === page ? 'page' : undefined}
            onClick={() => turnTo(number)}
          >
            {number}
          </Button>
        ))}
      </span>
      <Button look="quiet" disabled={page >= totalPages} onClick={() => turnTo(page + 1)}>
        Siguiente
      </Button>
    </nav>
  )
}
