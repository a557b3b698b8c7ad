import type { DialogControl } from '@/core/screens/dialogPile'
import { Button } from '@/ui/Button'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { type ParticipantsOf, useParticipants } from './useParticipants'

/** The participants and, for the host of a prize raffle, the requests to decide about. */
export function RaffleParticipantsModal({
  isOpen,
  onClose,
  ...raffle
}: DialogControl & ParticipantsOf) {
  const { title, note, lists } = useParticipants(raffle, isOpen)
  return (
    <Dialog {...{ isOpen, onClose, title, note }}>
      {lists}
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cerrar
        </Button>
      </DialogActions>
    </Dialog>
  )
}
