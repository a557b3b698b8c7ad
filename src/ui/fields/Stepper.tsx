import { Minus, Plus } from 'lucide-react'
import { useState } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { toast } from '@/ui/overlays/toast'
import { selectText } from './selectText'

/** A small number beside what it counts: tapped up and down, or typed. `NumberField` has a label. */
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
  onStep: (by: number) => void
  min?: number
  max?: number
  className?: string
}) {
  // What is no number yet, or never will be: a field is emptied on the way to another one.
  const [typed, setTyped] = useState<string | null>(null)
  const isWrong = /\D/.test(typed ?? '')
  const step = (by: number) => {
    setTyped(null)
    if (by !== 0) onStep(by)
  }
  const type = (text: string) => {
    const wanted = /^\d+$/.test(text) ? Number(text) : 0
    // Each key counts at once: on an iPhone the field keeps its focus while a button is pressed.
    if (wanted > 0) return step(Math.max(min, Math.min(max, wanted)) - count)
    setTyped(text)
    if (/\D/.test(text) && !isWrong) toast.error('Solo cantidades enteras')
  }
  return (
    <span
      className={cx(
        'inline-flex items-center rounded-full border bg-raised has-focus-visible:border-accent',
        isWrong ? 'border-bad' : 'border-line',
        className,
      )}
    >
      <IconButton
        isPlain
        label={`Menos: ${label}`}
        icon={<Minus />}
        disabled={count <= min}
        onClick={() => step(-1)}
      />
      <input
        aria-label={label}
        aria-invalid={isWrong}
        inputMode="numeric"
        autoComplete="off"
        maxLength={5}
        value={typed ?? count}
        onFocus={selectText}
        onChange={({ target }) => type(target.value)}
        onBlur={() => step(/^0+$/.test(typed ?? '') ? min - count : 0)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // It would send the form around it.
          event.preventDefault()
          event.currentTarget.blur()
        }}
        style={{ width: `${(typed ?? String(count)).length + 1}ch` }}
        className="-mx-1 h-11 min-w-8 bg-transparent text-center text-[1rem] font-semibold outline-none aria-invalid:text-bad"
      />
      <IconButton
        isPlain
        label={`Más: ${label}`}
        // The first press may have put it there, in place of "Agregar".
        data-quick
        icon={<Plus />}
        disabled={count >= max}
        onClick={() => step(1)}
      />
    </span>
  )
}
