/*
 * Shows the raffles that the lobby's list has read, as cards or as rows, with an invitation to
 * create one when there are none. `Loaded` covers waiting and failure, so the inner function deals
 * only with raffles that have arrived. The pager stands outside it, appears from two pages on, and
 * scrolls to the top when a page is turned.
 */
import { Plus, Ticket } from 'lucide-react'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { Loaded } from '@/ui/lists/Loaded'
import { Pager } from '@/ui/lists/Pager'
import { CardGrid, LIST_FAILURE, LoadingRaffles } from '../cards/listParts'
import { RaffleCard } from '../cards/RaffleCard'
import type { Raffle } from '../records'
import type { RaffleList } from './useRaffleList'

export type ListView = 'grid' | 'list'

export function Results({
  list,
  view,
  onCreate,
}: {
  list: RaffleList
  view: ListView
  onCreate: () => void
}) {
  // `Cards` and `Rows` take the same props, so the view only decides which one is drawn.
  const Raffles = view === 'grid' ? Cards : Rows
  return (
    <>
      <Loaded read={list.rows} failure={LIST_FAILURE} skeleton={<LoadingRaffles />}>
        {(raffles) =>
          raffles.length > 0 ? <Raffles raffles={raffles} /> : <NoRaffles onCreate={onCreate} />
        }
      </Loaded>
      {list.pages > 1 && (
        <Pager of={list} range={null} hasNumbers onTurn={() => window.scrollTo(0, 0)} />
      )}
    </>
  )
}

/**
 * The first raffle of those passed in gets the featured card, so the order of the list decides
 * which one stands out.
 */
const Cards = ({ raffles }: { raffles: readonly Raffle[] }) => (
  <CardGrid>
    {raffles.map((raffle, place) => (
      <li key={raffle.id}>
        <RaffleCard raffle={raffle} variant={place === 0 ? 'featured' : 'default'} />
      </li>
    ))}
  </CardGrid>
)

const Rows = ({ raffles }: { raffles: readonly Raffle[] }) => (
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
