/*
 * Offers approval at one press and rejection in two steps, the second asking for a reason. Both
 * writes share a key, the queue to refresh and the lookup of whether the case is decided, and both
 * call onDone on success. The reason travels from the form through its send to reject.run, so the
 * length check sits before the request.
 */
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { doneWith } from '@/core/writes/doneWith'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { TextArea } from '@/ui/fields/TextField'
import { toast } from '@/ui/overlays/toast'
import type { QueuedVerification } from '../kycRecords'
import { ActionButton } from '../shared/ActionButton'
import { UNTOLD, unlessUntold } from '../shared/untold'
import { useAction } from '../shared/useAction'
import { isDecided, KYC_QUEUE } from './queries'
import { nameOf } from './Submission'

/**
 * The toast and the placeholder spell out this number themselves, so change them along with it.
 */
const SHORTEST_REASON = 5

/**
 * Exported so that the page can refer to a case by the same key as the writes here.
 */
export const actsOn = ({ id }: QueuedVerification) => `kyc:${id}`

/** Verifies an identity, or rejects it with a reason for its owner. */
export function Decision({
  of: one,
  offset,
  onDone,
}: {
  of: QueuedVerification
  /** The offset of the case's page in the queue. */
  offset: number
  onDone: () => void
}) {
  const { id } = one
  const decision = {
    on: actsOn(one),
    refreshes: [KYC_QUEUE] as const,
    // Both actions share this lookup, which tells that a case was decided but not which way. A
    // decided case therefore yields UNTOLD instead of a plain success, and unlessUntold takes
    // account of it in the success texts.
    find: async () => ((await isDecided(id, offset)) ? UNTOLD : null),
    onSuccess: onDone,
  }
  const approve = useAction({
    ...decision,
    does: 'approve',
    send: () => http.post<unknown>(apiPath`/api/kyc/admin/${id}/approve`),
    success: unlessUntold('Esta verificación', doneWith('Verificación aprobada', nameOf(one))),
    failure: 'Error al aprobar',
  })
  const reject = useAction({
    ...decision,
    does: 'reject',
    send: (reason: string) => http.post<unknown>(apiPath`/api/kyc/admin/${id}/reject`, { reason }),
    success: unlessUntold('Esta verificación', doneWith('Verificación rechazada', nameOf(one))),
    failure: 'Error al rechazar',
  })
  const form = useForm({
    initial: { reason: '' },
    dropsWork: true,
    // Spaces at the ends don't count: "  no  " is cut to 2 characters, so a toast appears and
    // false is returned without a request. "Foto borrosa" has 12 and is sent trimmed.
    send: ({ reason }) => {
      const sent = reason.trim()
      if (sent.length >= SHORTEST_REASON) return reject.run(sent)
      toast.error('El motivo debe tener al menos 5 caracteres')
      return false
    },
  })
  const [isRejecting, setIsRejecting] = useState(false)

  // Stands after all the hooks, since their number and order must not change between the two
  // views.
  if (!isRejecting) {
    return (
      <div className="flex gap-3">
        <Button look="danger" disabled={approve.isClosed} onClick={() => setIsRejecting(true)}>
          Rechazar
        </Button>
        <ActionButton of={approve} whom={null} busy="Aprobando..." className="min-w-48">
          Aprobar
        </ActionButton>
      </div>
    )
  }
  const cancel = () => {
    // The form's state belongs to this component and outlives the hidden fields, so without a
    // reset the dropped reason would be back at the next rejection.
    form.reset()
    setIsRejecting(false)
  }
  return (
    <Form form={form} isClosed={reject.isClosed} className="grid max-w-xl gap-3">
      <TextArea
        autoFocus
        label="Motivo del rechazo"
        rows={3}
        placeholder="Motivo del rechazo (mínimo 5 caracteres)..."
        {...form.field('reason')}
      />
      <div className="flex gap-3">
        <Button look="quiet" disabled={reject.isClosed} onClick={cancel}>
          Cancelar
        </Button>
        <ActionButton of={reject} form={form} look="danger" whom={null} busy="Rechazando...">
          Confirmar rechazo
        </ActionButton>
      </div>
    </Form>
  )
}
