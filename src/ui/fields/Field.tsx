import { type ReactNode, useId } from 'react'
import { cx } from '@/ui/cx'

export interface FieldTexts {
  label: string
  /** Keeps the label for screen readers only, where the placeholder says enough. */
  isLabelHidden?: boolean
  hint?: ReactNode
  /** Says that the value is probably a slip. It can be sent all the same. */
  doubt?: string | false
  error?: string | null
}

/** What a control inside a field needs to belong to its label, hint and error. */
export interface ControlProps {
  id: string
  'aria-describedby': string | undefined
  'aria-invalid': boolean | undefined
}

/** Label above, control, then the error, the doubt or the hint below: the frame of every field. */
export function Field({
  id: ownId,
  label,
  isLabelHidden = false,
  hint,
  doubt,
  error,
  labelEnd,
  className,
  children,
}: FieldTexts & {
  id?: string
  /** A control for the field, on the right of its label. */
  labelEnd?: ReactNode
  className?: string
  children: (control: ControlProps) => ReactNode
}) {
  const madeId = useId()
  const id = ownId ?? madeId
  const note = error || doubt || hint
  const title = (
    <label htmlFor={id} className={isLabelHidden ? 'sr-only' : 'text-note font-medium text-soft'}>
      {label}
    </label>
  )
  return (
    <div className={cx('grid min-w-0 grid-cols-1 content-start gap-1.5', className)}>
      {labelEnd ? (
        // As high as a label alone, whatever stands beside it: fields in a row line up.
        <div className="flex h-lh items-center justify-between gap-3 text-note">
          {title}
          {labelEnd}
        </div>
      ) : (
        title
      )}
      {children({
        id,
        'aria-describedby': note ? `${id}-note` : undefined,
        'aria-invalid': error ? true : undefined,
      })}
      {note && (
        <div
          id={`${id}-note`}
          role={error ? 'alert' : doubt ? 'status' : undefined}
          className={cx('text-note', error ? 'text-bad' : doubt ? 'text-coin' : 'text-faint')}
        >
          {note}
        </div>
      )}
    </div>
  )
}

/** The box that text is typed into. 16 px text keeps phones from zooming in. */
export const inputClass = cx(
  'min-h-12 w-full min-w-0 rounded-field border border-line bg-raised px-4 text-[1rem] text-ink',
  'transition-colors duration-150 outline-none focus:border-accent',
  'aria-invalid:border-bad disabled:opacity-60',
)
