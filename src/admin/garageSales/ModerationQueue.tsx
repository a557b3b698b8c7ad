import { useQuery } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { sameId } from '@/core/wire'
import { readNow } from '@/core/writes/useCheckedWrite'
import { Badge } from '@/ui/Badge'
import { type Column, DataTable } from '@/ui/lists/DataTable'
import type { QueuedPost } from '../offerRecords'
import { ActionButton } from '../shared/ActionButton'
import { UNTOLD, unlessUntold } from '../shared/untold'
import { useAction } from '../shared/useAction'
import { moderationQueue } from './queries'

function Decision({ of: { id, name } }: { of: QueuedPost }) {
  const decision = {
    on: `garage-post:${id}`,
    refreshes: [moderationQueue.queryKey] as const,
    find: async () =>
      (await readNow(moderationQueue)).some((post) => sameId(post.id, id)) ? null : UNTOLD,
    failure: 'Error al moderar',
  }
  const decide = (action: 'approve' | 'reject') => () =>
    http.post<unknown>(apiPath`/api/admin/garage-sales/moderate/${id}`, { action })
  const approve = useAction({
    ...decision,
    does: 'approve',
    send: decide('approve'),
    success: unlessUntold(`«${name}»`, 'Aprobado exitosamente'),
  })
  const reject = useAction({
    ...decision,
    does: 'reject',
    send: decide('reject'),
    success: unlessUntold(`«${name}»`, 'Rechazado'),
  })
  return (
    <div className="inline-flex gap-2">
      <ActionButton of={reject} whom={`«${name}»`} look="danger" size="small">
        Rechazar
      </ActionButton>
      <ActionButton of={approve} whom={`«${name}»`} look="quiet" size="small">
        Aprobar
      </ActionButton>
    </div>
  )
}

const COLUMNS: Column<QueuedPost>[] = [
  {
    title: 'Producto',
    cell: ({ name, description }) => (
      <>
        {name}
        {description && (
          <span className="block text-note font-normal text-soft">{description}</span>
        )}
      </>
    ),
  },
  { title: 'ID', cell: ({ id }) => <span className="text-note break-all text-faint">{id}</span> },
  { title: 'Tienda/Emprendedor', cell: ({ store_name }) => store_name },
  {
    title: 'Estado',
    cell: ({ moderation_status }) => <Badge tone="warning">{moderation_status}</Badge>,
  },
  { title: 'Acciones', cell: (post) => <Decision of={post} /> },
]

/** The posts that nobody sees before somebody has looked at them. */
export const ModerationQueue = () => (
  <DataTable
    label="Cola de Moderación"
    read={useQuery(moderationQueue)}
    columns={COLUMNS}
    keyOf={({ id }) => id}
    failure="Error cargando datos"
    empty="No hay pendientes en la cola"
  />
)
