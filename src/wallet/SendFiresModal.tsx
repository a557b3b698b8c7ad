import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface SendFiresModalProps {
  isOpen: boolean
  onClose: () => void
  currentBalance: number
  onSuccess?: (answer: unknown) => void
  onBack?: () => void
}

export const SendFiresModal = ({ isOpen, onClose }: SendFiresModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
