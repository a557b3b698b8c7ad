import type { FiatContext } from '@/core/fiat'
import type { User } from '@/core/user'
import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface WithdrawModalProps {
  isOpen: boolean
  onClose: () => void
  user: User | null
  refreshUser: () => Promise<User | null>
  fiatContext: FiatContext | undefined
  onBack?: () => void
}

export const WithdrawModal = ({ isOpen, onClose }: WithdrawModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
