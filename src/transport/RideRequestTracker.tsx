import { UnbuiltDialog } from '@/ui/UnbuiltDialog'

export interface RideRequestTrackerProps {
  isOpen: boolean
  onClose: () => void
  /** Each new value but 0 makes the form locate the device at once. */
  autoLocateOnOpenToken?: number
}

export const RideRequestTracker = ({ isOpen, onClose }: RideRequestTrackerProps) => (
  <UnbuiltDialog isOpen={isOpen} onClose={onClose} />
)
