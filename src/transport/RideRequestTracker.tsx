import { Dialog } from '@/ui/Dialog'
import { RideCreateForm } from './RideCreateForm'

export interface RideRequestTrackerProps {
  isOpen: boolean
  onClose: () => void
  /** Each new value but 0 makes the form locate the device at once. */
  autoLocateOnOpenToken?: number
}

export const RideRequestTracker = ({ isOpen, onClose, ...form }: RideRequestTrackerProps) => (
  <Dialog ignoresBackdrop isOpen={isOpen} title="Solicitar transporte" onClose={onClose}>
    <RideCreateForm {...form} compact title={null} onCreated={onClose} />
  </Dialog>
)
