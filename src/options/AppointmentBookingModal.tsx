import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { readAgain } from '@/core/net/queryClient'
import type { WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { useWrite } from '@/core/writes/useWrite'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import type { HoldRequest } from '@/store/people/appointmentRecords'
import type { Product } from '@/store/records'
import { Dialog } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { slotsOf } from './slots/appointmentQueries'
import { SlotChoice, type WantedSlot } from './slots/SlotChoice'
import { forgetUnusedHold } from './unusedHold'

interface AppointmentBookingModalProps {
  isOpen: boolean
  onClose: () => void
  onConfirm: (hold: AppointmentHold) => void
  product: Product
  storeId: WireId
  /** The held hour that is being changed. */
  held: AppointmentHold | null
  /** A text for staff if the professionals can't be read; buyers have their own. */
  staffFailure?: string
}

type Held = Partial<AppointmentHold> & { expires_in_seconds?: number }

const inSeconds = (seconds: number | undefined) =>
  seconds ? Date.now() + seconds * 1000 : undefined

/** Finds a free hour for a service and holds it until the order confirms it. */
export function AppointmentBookingModal({
  isOpen,
  onClose,
  onConfirm,
  product,
  storeId,
  held: former,
  staffFailure,
}: AppointmentBookingModalProps) {
  const [hold, setHold] = useState<AppointmentHold | null>(null)
  const holding = useWrite({
    send: ({ staff_id, start_at, replaced }: WantedSlot) => {
      const ask = () =>
        http.post<Held | undefined>(apiPath`/api/store/${storeId}/appointments/hold`, {
          staff_id,
          start_at,
          service_product_id: product.id,
          replaces_hold_id: replaced,
        } satisfies HoldRequest)
      // After a lost answer the former hour may be free for others, so the request is sent again.
      // The new hour then replaces the hold that the first request has made.
      return orFoundInPlace(ask(), ask)
    },
    refreshes: { nothingBecause: 'the held time stays in the list for its holder' },
    failure: 'No se pudo reservar el horario',
    onSuccess: (answer, { staff_id, staff_name, replaced }) => {
      if (!answer?.hold_id) return
      forgetUnusedHold(replaced)
      const { hold_id, start_at, end_at, expires_in_seconds } = answer
      const held = {
        staff_id,
        staff_name,
        hold_id,
        start_at,
        end_at,
        held_until: inSeconds(expires_in_seconds),
      }
      setHold(held)
      toast.success('Horario reservado temporalmente')
      onConfirm(held)
    },
    // Another buyer may have taken the hour, which then leaves the list.
    onFailure: () => readAgain([slotsOf(storeId)]),
  })

  return (
    <Dialog
      isOpen={isOpen}
      title="Selecciona fecha y horario"
      note={`Servicio: ${product.name}`}
      ignoresBackdrop
      isBusy={holding.isRunning}
      onClose={onClose}
      onClosed={() => setHold(null)}
    >
      <SlotChoice
        productId={product.id}
        storeId={storeId}
        held={former}
        staffFailure={staffFailure}
        isHeld={hold !== null}
        isHolding={holding.isRunning}
        onChange={() => setHold(null)}
        onHold={(slot) => (hold ? onConfirm(hold) : void holding.run(slot))}
        onCancel={onClose}
      />
    </Dialog>
  )
}
