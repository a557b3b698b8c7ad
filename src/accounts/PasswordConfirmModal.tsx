import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface PasswordConfirmModalProps {
  isOpen: boolean
  onClose: () => void
  onSuccess: () => void
  /** Completes "necesitas confirmar tu contraseña para …". */
  action?: string
}

export const PasswordConfirmModal = ({ isOpen, onClose }: PasswordConfirmModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
