import { UnbuiltDialog } from '@/ui/UnbuiltDialog'

export interface BingoCreateRoomModalProps {
  show: boolean
  onClose: () => void
  /** Called with the new room's code, before `onClose`. */
  onSuccess: (roomCode: string) => void
}

export const BingoCreateRoomModal = ({ show, onClose }: BingoCreateRoomModalProps) => (
  <UnbuiltDialog isOpen={show} onClose={onClose} />
)
