import type { User } from '@/core/user'
import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface BuyExperienceModalProps {
  isOpen: boolean
  onClose: () => void
  user: User | null
}

export const BuyExperienceModal = ({ isOpen, onClose }: BuyExperienceModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
