import { useState } from 'react'
import { cx } from '@/ui/cx'
import { toast } from '@/ui/overlays/toast'
import { selectText } from './selectText'
import { StepButton } from './StepButton'
import { useTypedNumber } from './typedNumber'

const isWhole = (text: string) => /^\d+$/.test(text)

/** A small number, tapped up and down or typed, without a label. `NumberField` has one. */
export function Stepper({
  label,
  count,
  onStep,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  isActedOn = false,
  onTyped,
  className,
}: {
  /** What is counted. Screen readers say it with each button. */
  label: string
  count: number
  onStep: (by: number) => void
  min?: number
  max?: number
  /**
   * For a count whose steps down lose something, such as a traveller's data: a typed number counts
   * only once it is complete.
   */
  isActedOn?: boolean
  /** Called once a typed number is complete. "12,35" isn't whole, and counts as 12. */
  onTyped?: (isWhole: boolean) => void
  className?: string
}) {
  const [isStepped, setIsStepped] = useState(false)
  const step = (by: number) => {
    setIsStepped(true)
    onStep(by)
  }
  const take = (text: string) => {
    const by = isWhole(text) ? Math.max(min, Math.min(max, Number(text))) - count : 0
    if (by !== 0) onStep(by)
  }
  // A typed 0 may be the beginning of another number, and would remove the row.
  const isReadAtOnce = (typed: string) => !isActedOn && isWhole(typed) && Number(typed) > 0
  const { text, type, finish } = useTypedNumber(String(count), {
    onRead: (typed) => isReadAtOnce(typed) && take(typed),
    onDone: (typed) => {
      if (!isReadAtOnce(typed)) take(typed)
      onTyped?.(!/\D/.test(typed))
    },
  })
  const shown = isReadAtOnce(text) ? String(count) : text
  const isWrong = /\D/.test(text)
  const read = isWhole(shown) ? Number(shown) : count
  return (
    <span
      className={cx(
        'inline-flex items-center rounded-full border bg-raised has-focus-visible:border-accent',
        isWrong ? 'border-bad' : 'border-line',
        className,
      )}
    >
      <StepButton isPlain by={-1} label={label} disabled={read <= min} onClick={() => step(-1)} />
      <input
        aria-label={label}
        aria-invalid={isWrong}
        inputMode="numeric"
        autoComplete="off"
        maxLength={5}
        value={shown}
        onFocus={selectText}
        onChange={({ target: { value } }) => {
          type(isWhole(value) && Number(value) > max ? String(max) : value)
          if (/\D/.test(value) && !isWrong) toast.error('Solo cantidades enteras')
        }}
        onBlur={finish}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // Inside a form, Enter would send it.
          event.preventDefault()
          event.currentTarget.blur()
        }}
        style={{ width: `${shown.length + 1}ch` }}
        className="-mx-1 h-11 min-w-8 bg-transparent text-center text-[1rem] font-semibold outline-none aria-invalid:text-bad"
      />
      <StepButton isPlain by={1} label={label} disabled={read >= max} onClick={() => step(1)} />
      {/* Says the new count to screen readers: the focus stays on the button. */}
      <span role="status" className="sr-only">
        {isStepped && count}
      </span>
    </span>
  )
}
