/*
 * Shows purchase requests as rows and lets the host approve, reject or open each pending one.
 * Approval runs straight from the row, while rejection first opens a dialog that asks for the
 * reason. Both writes are tracked by requestId, which dims the row concerned and locks its
 * decision buttons. The two dialogs share one pile, so that cancelling a rejection can swap it for
 * the details of the same request.
 */
import { Check, Eye, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { List } from '@/ui/lists/List'
import { NoRows } from '@/ui/lists/Loaded'
import { useRowsInPlace } from '@/ui/lists/useRowsInPlace'
import type { RafflePurchaseRequest } from '../records'
import { alsoPaidBy } from './alsoPaid'
import { buyerOf, useApprovePurchaseRequest, useRejectPurchaseRequest } from './decisions'
import { RejectionDialog, RequestDetails } from './RequestDialogs'

/**
 * Maps the name of each dialog to what it is opened with. The pile hands that request back when it
 * draws the dialog, so the dialog doesn't have to look it up in the list.
 */
interface Dialogs {
  details: RafflePurchaseRequest
  rejection: RafflePurchaseRequest
}

export function Requests({
  code,
  requests: listed,
}: {
  code: string
  requests: RafflePurchaseRequest[]
}) {
  const dialogs = useDialogPile<Dialogs>()
  // One write of each kind serves all rows, so whether a row is busy has to be asked with its
  // requestId.
  const approval = useApprovePurchaseRequest(code)
  const rejection = useRejectPurchaseRequest(code)
  // Either write counts for the whole row: while a rejection is on its way, the same request can't
  // be approved here, nor the reverse. Other rows stay open to decisions.
  const isChanging = ({ requestId }: RafflePurchaseRequest) =>
    approval.isRunningFor(requestId) || rejection.isRunningFor(requestId)
  // The rows are drawn from this result, but alsoPaidBy still gets `listed`, so its notes follow
  // the data as it was passed in.
  const requests = useRowsInPlace(listed, { keyOf: ({ requestId }) => requestId, isChanging })
  // This return must stay below the hooks, since React needs them called in the same order at each
  // render.
  if (requests.length === 0) return <NoRows>No hay solicitudes pendientes</NoRows>
  return (
    <>
      <List label="Solicitudes">
        {requests.map((request) => (
          <RequestRow
            key={request.requestId}
            request={request}
            alsoPaid={alsoPaidBy(request, listed)}
            isChanging={isChanging(request)}
          >
            <Button
              look="quiet"
              title="Aprobar"
              aria-label="Aprobar"
              icon={<Check className="text-good" />}
              className="flex-1 border-good/60!"
              disabled={isChanging(request)}
              data-weighty
              onClick={() => void approval.run({ request })}
            />
            <IconButton
              label="Rechazar"
              icon={<X className="text-bad" />}
              disabled={isChanging(request)}
              onClick={() => dialogs.open('rejection', request)}
            />
            <IconButton
              label="Ver detalles"
              icon={<Eye />}
              onClick={() => dialogs.open('details', request)}
            />
          </RequestRow>
        ))}
      </List>
      <PiledDialog of={dialogs} name="details">
        {(control, request) => <RequestDetails {...control} request={request} />}
      </PiledDialog>
      <PiledDialog of={dialogs} name="rejection">
        {(control, request) => (
          <RejectionDialog
            {...control}
            request={request}
            onReject={(reason) => rejection.run({ request, reason })}
            onCancel={() => dialogs.replace('rejection', 'details', request)}
          />
        )}
      </PiledDialog>
    </>
  )
}

/**
 * One request with its buyer, numbers and payment data. The buttons come in as children and are
 * drawn only while the request is pending, so a decided row can still be read but offers nothing
 * to press.
 */
function RequestRow({
  request,
  alsoPaid,
  isChanging,
  children: actions,
}: {
  request: RafflePurchaseRequest
  /** The numbers of other requests that name the same transfer. */
  alsoPaid: number[]
  /**
   * Sets aria-busy, from which the row also takes its dimmed look.
   */
  isChanging: boolean
  children: ReactNode
}) {
  // Whatever is neither pending nor approved gets the badge "Rechazado".
  const { status, numbers, buyerProfile, requestData } = request
  // buyerOf prefers the display name, so the full name gets a line only when it adds something:
  // "Ana" with the full name "Ana Gil" shows "A nombre de Ana Gil", while two equal names show
  // one.
  const { displayName, fullName, phone } = buyerProfile ?? {}
  const { reference, bankCode, notes } = requestData ?? {}
  return (
    <li
      aria-busy={isChanging}
      className="grid grid-cols-1 gap-0.5 px-4 py-3 wrap-anywhere aria-busy:opacity-60"
    >
      <div className="flex items-center justify-between gap-2 font-semibold">
        {buyerOf(request)}
        {status === 'pending' ? (
          <Badge tone="warning">Pendiente</Badge>
        ) : status === 'approved' ? (
          <Badge tone="good">Aprobado</Badge>
        ) : (
          <Badge tone="bad">Rechazado</Badge>
        )}
      </div>
      {fullName && fullName !== displayName && <p>A nombre de {fullName}</p>}
      <p className="text-section">Números: {numbers?.join(', ') || '-'}</p>
      <div className="text-note text-soft">
        {phone && <p>Teléfono: {phone}</p>}
        {reference && <p>Referencia: {reference}</p>}
        {alsoPaid.length > 0 && (
          <p className="font-medium text-coin">
            La misma referencia paga también: {alsoPaid.join(', ')}
          </p>
        )}
        {bankCode && <p>Banco: {bankCode}</p>}
        {/* How much was paid, and how: hosts count their money by these rows. */}
        {notes && <p>{notes}</p>}
      </div>
      {status === 'pending' && (
        <div
          role="group"
          // A screen reader says whose request the button "Rechazar" belongs to.
          aria-label={`${buyerOf(request)}: ${numbers?.join(', ')}`}
          className="mt-2 flex items-center gap-2"
        >
          {actions}
        </div>
      )}
    </li>
  )
}
