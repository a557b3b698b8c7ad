import { Hammer } from 'lucide-react'
import type { ReactNode } from 'react'
import { Dialog } from './Dialog'
import { EmptyState } from './EmptyState'

/** Stands in for a part of the application that is still to come. */
export const Unbuilt = ({
  title = 'Muy pronto',
  action,
}: {
  title?: ReactNode
  action?: ReactNode
}) => (
  <EmptyState icon={<Hammer />} title={title} action={action}>
    Estamos construyendo esta parte.
  </EmptyState>
)

export const UnbuiltDialog = ({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) => (
  <Dialog isOpen={isOpen} title="Muy pronto" onClose={onClose}>
    <Unbuilt title="Falta poco" />
  </Dialog>
)
