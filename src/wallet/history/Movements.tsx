/*
 * Loads a page of one currency's movements and draws them with a pager below. Beside the pages it
 * reads the withdrawal requests, which rows need to show what became of a `market_redeem`. Rows
 * pass through a filter by role before they reach `LoadedList`, and each row gets the same
 * `redeems` and `today`.
 */
import { useQuery } from '@tanstack/react-query'
import { ChevronLeft, ChevronRight, Receipt } from 'lucide-react'
import { useToday } from '@/core/dates/countdown'
import { usePagedList } from '@/core/links/usePagedList'
import { useAuth } from '@/core/session/session'
import { EmptyState } from '@/ui/EmptyState'
import { atHand, LoadedList, partOf } from '@/ui/lists/Loaded'
import { Pager } from '@/ui/lists/Pager'
import { ListSkeleton } from '@/ui/Skeleton'
import { payoutQueries } from '../payoutQueries'
import { PAGE_SIZE, walletQueries } from '../queries'
import type { WalletTab } from '../records'
import { MovementRow } from './MovementRow'

/** The movements of one currency, page by page, kept current while they are looked at. */
export function Movements({ currency }: { currency: WalletTab }) {
  const { user, isAdmin } = useAuth()
  const today = useToday()
  const list = usePagedList(null, {
    limit: PAGE_SIZE,
    // The pager counts from 1 and the history query from 0, so page 1 on screen asks for page 0.
    query: ({ page }) => walletQueries.history(user?.id, currency, page - 1),
    pageOf: ({ transactions, total }) => ({ rows: transactions, total }),
  })
  // Withdrawals are paid in fires, so the coins tab does not fetch them. Until the answer arrives
  // the empty default lets rows render, just without a withdrawal state.
  const { data: redeems = [] } = useQuery({
    ...payoutQueries.redeems,
    enabled: user !== null && currency === 'fires',
  })

  // The opening balance is bookkeeping, so only administrators see it.
  const movements = partOf(list.rows, (rows) =>
    rows.filter(({ type }) => isAdmin() || type?.toLowerCase() !== 'opening_balance'),
  )
  // Without a user the list receives an empty set of rows instead of the query's result. The pager
  // appears from two pages on.
  return (
    <>
      <LoadedList
        label="Movimientos"
        read={user ? movements : atHand([])}
        skeleton={<ListSkeleton rows={5} />}
        failure="No pudimos leer tu historial"
        empty={
          <EmptyState
            icon={<Receipt />}
            title={`No hay transacciones de ${currency === 'fires' ? 'fuegos' : 'monedas'}`}
          />
        }
      >
        {(movement) => (
          <MovementRow key={movement.id} {...{ movement, currency, redeems, today }} />
        )}
      </LoadedList>
      {list.pages > 1 && (
        <Pager
          of={list}
          range={null}
          previous={<ChevronLeft aria-label="Página anterior" />}
          next={<ChevronRight aria-label="Página siguiente" />}
        >
          <span className="text-soft">
            Pág {list.page} / {list.pages} <span className="text-faint">({list.total} tx)</span>
          </span>
        </Pager>
      )}
    </>
  )
}
