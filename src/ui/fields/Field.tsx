import { type ReactNode, useId } from 'react'
import { cx } from '@/ui/cx'

export interface FieldTexts {
  label: string
  /** Leaves the label to screen readers, where the placeholder says enough. */
  isLabelHidden?: boolean
  hint?: ReactNode
  /** Says below the field that the value is probably a slip. The form can still be sent. */
  doubt?: string | false
  error?: string | null
}

/** Ties a control to the label, hint and error of its field. */
export interface ControlProps {
  id: string
  'aria-describedby': string | undefined
  'aria-invalid': boolean | undefined
}

/**
 * The frame of every field: the label, the control, and below it the error, the doubt or the hint.
 */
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
        // The line is as high as a label alone, so that fields side by side line up.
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

/** The look of a text box. Its 16 px text keeps phones from zooming in. */
export const inputClass = cx(
  'min-h-12 w-full min-w-0 rounded-field border border-line bg-raised px-4 text-[1rem] text-ink',
  'transition-colors duration-150 outline-none focus:border-accent',
  'aria-invalid:border-bad disabled:opacity-60',
)
