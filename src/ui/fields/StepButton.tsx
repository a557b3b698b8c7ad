import { Minus, Plus } from 'lucide-react'
import type { ComponentProps } from 'react'
import { IconButton } from '@/ui/IconButton'

/** The "−" or "+" beside a number. */
export const StepButton = ({
  by,
  label,
  ...props
}: Omit<ComponentProps<typeof IconButton>, 'icon'> & {
  by: 1 | -1
  /** What is counted. */
  label: string
}) => (
  <IconButton
    {...props}
    label={`${by > 0 ? 'Más' : 'Menos'}: ${label}`}
    // The title names it. The field's label is to name only the field.
    aria-label={undefined}
    // "+" may be pressed right after "Agregar", in whose place it appears.
    data-quick={by > 0 || undefined}
    icon={by > 0 ? <Plus /> : <Minus />}
  />
)
