import { useQuery } from '@tanstack/react-query'
import { ChevronLeft, ChevronRight, Receipt } from 'lucide-react'
import { useState } from 'react'
import { toNumber } from '@/core/numbers'
import { useAuth } from '@/core/session/session'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { atHand, LoadedList, partOf } from '@/ui/lists/Loaded'
import { ListSkeleton } from '@/ui/Skeleton'
import { payoutQueries } from '../payoutQueries'
import { PAGE_SIZE, walletQueries } from '../queries'
import type { WalletTab } from '../records'
import { MovementRow } from './MovementRow'

/** The movements of one currency, page by page, kept current while they are looked at. */
export function Movements({ currency }: { currency: WalletTab }) {
  const { user, isAdmin } = useAuth()
  const [page, setPage] = useState(0)
  const history = useQuery(walletQueries.history(user?.id, currency, page))
  const { data: redeems = [] } = useQuery({
    ...payoutQueries.redeems,
    enabled: user !== null && currency === 'fires',
  })

  // What a wallet began with is bookkeeping: only administrators see it.
  const movements = partOf(history, ({ transactions }) =>
    (transactions ?? []).filter(
      ({ type }) => isAdmin() || type?.toLowerCase() !== 'opening_balance',
    ),
  )
  const total = toNumber(history.data?.total)
  const pages = Math.ceil(total / PAGE_SIZE)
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
        {(movement) => <MovementRow key={movement.id} {...{ movement, currency, redeems }} />}
      </LoadedList>
      {pages > 1 && (
        <nav aria-label="Páginas" className="flex items-center justify-between">
          <IconButton
            label="Página anterior"
            icon={<ChevronLeft />}
            disabled={page === 0}
            onClick={() => setPage(page - 1)}
          />
          <span className="text-soft">
            Pág {page + 1} / {pages} <span className="text-faint">({total} tx)</span>
          </span>
          <IconButton
            label="Página siguiente"
            icon={<ChevronRight />}
            disabled={page >= pages - 1}
            onClick={() => setPage(page + 1)}
          />
        </nav>
      )}
    </>
  )
}
