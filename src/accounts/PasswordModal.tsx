import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface PasswordModalProps {
  isOpen: boolean
  onClose: () => void
  /** Called in place of `onClose` once an account without a password has one. */
  onFirstPasswordSet?: () => void
}

export const PasswordModal = ({ isOpen, onClose }: PasswordModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
