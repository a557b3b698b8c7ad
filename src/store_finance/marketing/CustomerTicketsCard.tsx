/*
 * Lists a store's customer conversations in a card and hands the one that is opened to the caller.
 * One query feeds both the table and the count in the badge. Its key is also what the staff room
 * and the two store events work with, so a changed status or a new customer message leads to the
 * same list being read again.
 */
import { useQuery } from '@tanstack/react-query'
import { chatQueries } from '@/chat/queries'
import type { StoreConversation } from '@/chat/records'
import { useStaffRoom, useStoreEvent } from '@/chat/useStoreEvent'
import { formatDateTime } from '@/core/format'
import { readAgain } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { Badge } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import { QuietLine, TitledCard } from '@/ui/TitledCard'

const COLUMNS: Column<StoreConversation>[] = [
  { title: 'Asunto', cell: (row) => row.label || 'Conversación' },
  { title: 'Cliente', cell: (row) => row.customer_name || 'Cliente' },
  {
    title: 'CI',
    cell: (row) => <span className="whitespace-nowrap">{row.customer_ci || '-'}</span>,
  },
  {
    title: 'Último mensaje',
    cell: (row) => (
      <span className="line-clamp-1 wrap-anywhere">
        {row.last_message_preview || '(sin preview)'}
      </span>
    ),
  },
  {
    title: 'Estado',
    // A conversation without a status or priority shows as "open · normal".
    cell: (row) => <Badge>{`${row.status || 'open'} · ${row.priority || 'normal'}`}</Badge>,
  },
  {
    title: 'Última actividad',
    isNumber: true,
    isMain: true,
    // A conversation without a last message is dated by its creation.
    cell: (row) => formatDateTime(row.last_message_at || row.created_at) || '-',
  },
]

export function CustomerTicketsCard({
  storeId,
  onOpenConversation,
}: {
  storeId: WireId
  onOpenConversation: (conversation: StoreConversation) => void
}) {
  // Built once and shared, so that what is read and what is refreshed can't have different keys.
  const query = chatQueries.marketingConversations(storeId)
  const tickets = useQuery(query)
  useStaffRoom(String(storeId), [query.queryKey])
  const refresh = () => readAgain([query.queryKey])
  // A status change can alter which conversations belong in the list, so the list is read again
  // and not patched in place.
  useStoreEvent(storeId, 'store:conversation:status-updated', refresh)
  useStoreEvent(storeId, 'store:conversation:customer-message', refresh)
  return (
    <TitledCard
      title="Tickets y mensajes de clientes"
      note="Conversaciones abiertas que pueden contener reclamos, sugerencias o ideas útiles para Marketing."
      beside={<Badge>{tickets.data?.length ?? 0} abierto(s)</Badge>}
    >
      <DataTable
        label="Tickets"
        read={tickets}
        columns={COLUMNS}
        keyOf={({ id }) => id}
        onOpen={onOpenConversation}
        failure="No se pudieron cargar los tickets de esta tienda."
        skeleton={<QuietLine>Cargando tickets...</QuietLine>}
        empty={
          <QuietLine>
            No hay tickets abiertos en este momento. Cuando los clientes escriban a tu tienda, sus
            mensajes aparecerán aquí.
          </QuietLine>
        }
      />
    </TitledCard>
  )
}
