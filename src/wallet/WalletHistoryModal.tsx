import type { WalletTab } from './records'
import { UnbuiltDialog } from '@/ui/Unbuilt'

export interface WalletHistoryModalProps {
  isOpen: boolean
  onClose: () => void
  initialTab: WalletTab
  onBack: () => void
  onOpenSend: () => void
  onOpenBuy: () => void
  onOpenReceive: () => void
  onOpenWithdraw: () => void
}

export const WalletHistoryModal = ({ isOpen, onClose }: WalletHistoryModalProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
