import { Dialog } from './Dialog'
import { Unbuilt } from './Unbuilt'

/** Stands in for a dialog that is still to come. */
export const UnbuiltDialog = ({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) => (
  <Dialog isOpen={isOpen} title="Muy pronto" onClose={onClose}>
    <Unbuilt title="Falta poco" />
  </Dialog>
)
