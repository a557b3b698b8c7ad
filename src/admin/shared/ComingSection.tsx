import { Hammer } from 'lucide-react'
import { EmptyState } from '@/ui/EmptyState'
import { SectionHead } from './SectionHead'

/** Stands in for a section that is still to come. */
export const ComingSection = ({ title }: { title: string }) => (
  <>
    <SectionHead title={title} />
    <EmptyState icon={<Hammer />} title="Muy pronto">
      Estamos construyendo esta parte.
    </EmptyState>
  </>
)
