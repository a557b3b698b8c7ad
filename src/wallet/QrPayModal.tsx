import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface QrPayModalProps {
  isOpen: boolean
  onClose: () => void
}

export const QrPayModal = ({ isOpen, onClose }: QrPayModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
