import { Minus, Plus } from 'lucide-react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { onOwnPress } from '@/ui/onFirstPress'

/** A small number that is only counted up and down; `NumberField` can be typed into as well. */
export function Stepper({
  label,
  count,
  onStep,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  className,
}: {
  /** What is counted; read aloud with each button. */
  label: string
  count: number
  onStep: (by: 1 | -1) => void
  min?: number
  max?: number
  className?: string
}) {
  return (
    <span
      className={cx(
        'inline-flex items-center rounded-full border border-line bg-raised',
        className,
      )}
    >
      <IconButton
        isPlain
        label={`Menos: ${label}`}
        icon={<Minus />}
        disabled={count <= min}
        onClick={onOwnPress(() => onStep(-1), count === 1)}
      />
      <output aria-label={label} className="min-w-6 text-center font-semibold">
        {count}
      </output>
      <IconButton
        isPlain
        label={`Más: ${label}`}
        icon={<Plus />}
        disabled={count >= max}
        onClick={() => onStep(1)}
      />
    </span>
  )
}
