import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface BuyFiresModalProps {
  isOpen: boolean
  onClose: () => void
  onBack?: () => void
}

export const BuyFiresModal = ({ isOpen, onClose }: BuyFiresModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
