import { Hammer } from 'lucide-react'
import type { ReactNode } from 'react'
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
