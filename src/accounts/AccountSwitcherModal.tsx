import { UnbuiltDialog } from '@/ui/Unbuilt'

export const AccountSwitcherModal = (props: { isOpen: boolean; onClose: () => void }) => (
  <UnbuiltDialog {...props} />
)
