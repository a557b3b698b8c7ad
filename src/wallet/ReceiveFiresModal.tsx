import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface ReceiveFiresModalProps {
  isOpen: boolean
  onClose: () => void
  walletAddress: string | null
  onBack?: () => void
}

export const ReceiveFiresModal = ({ isOpen, onClose }: ReceiveFiresModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
