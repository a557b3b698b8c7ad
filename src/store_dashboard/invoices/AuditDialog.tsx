/*
 * Shows who edited or voided an invoice, when and why. The dialog itself only holds the frame; the
 * log inside it does the reading by the order's id and draws one entry for each record, so nothing
 * here changes the order.
 */
import { useQuery } from '@tanstack/react-query'
import { formatDateTime } from '@/core/format'
import { orderQueries } from '@/store/orders/orderQueries'
import type { InvoiceAuditEntry } from '@/store/orders/orderRecords'
import { Badge } from '@/ui/Badge'
import { Loaded, NoRows } from '@/ui/lists/Loaded'
import { Dialog } from '@/ui/overlays/Dialog'
import type { InvoiceDialogProps } from './InvoiceModals'

export const AuditDialog = ({ order, isOpen, onClose }: InvoiceDialogProps) => (
  <Dialog
    {...{ isOpen, onClose }}
    title="Auditoría de factura"
    note="Cambios y anulaciones registradas."
  >
    <Log orderId={order.id} />
  </Dialog>
)

/** Exists only while the dialog is open, so that each opening reads the log again. */
function Log({ orderId }: { orderId: string }) {
  // `Loaded` gets the whole read, and its child function deals with the entries alone. An empty
  // list is a normal answer, for an invoice that was never changed, and has its own sentence.
  const log = useQuery(orderQueries.audit(orderId))
  return (
    <Loaded
      read={log}
      failure="No se pudo cargar auditoría"
      skeleton={<NoRows>Cargando...</NoRows>}
    >
      {(entries) =>
        entries.length === 0 ? (
          <NoRows>Sin movimientos.</NoRows>
        ) : (
          <ul className="grid grid-cols-1 gap-2">
            {entries.map((entry) => (
              <Entry key={entry.id} entry={entry} />
            ))}
          </ul>
        )
      }
    </Loaded>
  )
}

function Entry({ entry }: { entry: InvoiceAuditEntry }) {
  // Uses `||`, so that an empty name is passed over as well as a missing one. The last resort is
  // the first 8 characters of the user's id, and without that a dash is shown.
  const actor = entry.actor_display_name || entry.actor_username || entry.actor_user_id?.slice(0, 8)
  return (
    <li className="grid gap-1 rounded-field border border-line bg-raised p-3 wrap-anywhere">
      <div className="flex items-center justify-between gap-3">
        {entry.action === 'void' ? (
          <Badge tone="bad">Anulación</Badge>
        ) : (
          <Badge tone="accent">Edición</Badge>
        )}
        <span className="text-note text-soft">{formatDateTime(entry.created_at) || '-'}</span>
      </div>
      <p>Por: {actor || '-'}</p>
      {entry.reason && <p className="text-soft">Motivo: {entry.reason}</p>}
    </li>
  )
}
