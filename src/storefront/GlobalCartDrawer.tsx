import { UnbuiltDialog } from '@/ui/UnbuiltDialog'

export interface GlobalCartDrawerProps {
  show: boolean
  onClose: () => void
  /** Bs and Fires per dollar. */
  rates: { bs: number; fires: number }
}

export const GlobalCartDrawer = ({ show, onClose }: GlobalCartDrawerProps) => (
  <UnbuiltDialog isOpen={show} onClose={onClose} />
)
