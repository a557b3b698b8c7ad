/*
 * Builds the text inputs of a form on the shared `Field` frame: one line, password and several
 * lines. The caller holds the text, and the change handlers pass on the bare string instead of the
 * event. The order of the spreads decides who wins: what stands before `props` is a default, and
 * what stands after it can't be overridden.
 */
import { Eye, EyeOff } from 'lucide-react'
import { type ComponentProps, type ReactNode, useState } from 'react'
import { cx } from '@/ui/cx'
import { IconButton } from '@/ui/IconButton'
import { Field, type FieldTexts, inputClass } from './Field'

type OwnProps = FieldTexts & {
  value: string
  onChange: (value: string) => void
  className?: string
}

/**
 * `Omit` drops the native props that `OwnProps` redefines. Otherwise `onChange` would have to
 * satisfy both the event signature and the string one.
 */
export type TextFieldProps = OwnProps &
  Omit<ComponentProps<'input'>, keyof OwnProps> & {
    /** An icon before the text, or a control after it. */
    start?: ReactNode
    /**
     * Can be pressed, unlike `start`, which lets presses through to the input.
     */
    end?: ReactNode
    /** A control for the field, on the right of its label. */
    labelEnd?: ReactNode
  }

export function TextField({
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
  onChange,
  start,
  end,
  labelEnd,
  ...props
}: TextFieldProps) {
  // `value` reaches the input within `props`. `control` comes later, so the id and ARIA attributes
  // from `Field` replace any passed in, and the label stays tied to its input.
  return (
    <Field {...{ label, isLabelHidden, hint, doubt, error, labelEnd, className }}>
      {(control) => (
        <div className="relative grid items-center">
          {start && (
            <span className="pointer-events-none absolute left-4 text-faint [&>svg]:size-5">
              {start}
            </span>
          )}
          <input
            type="text"
            {...props}
            {...control}
            onChange={(event) => onChange(event.target.value)}
            className={cx(inputClass, Boolean(start) && 'pl-11', Boolean(end) && 'pr-20')}
          />
          {end && <span className="absolute right-1.5 flex items-center">{end}</span>}
        </div>
      )}
    </Field>
  )
}

/** A password field, with a button that shows what is typed. */
export function PasswordField(props: Omit<TextFieldProps, 'type' | 'end'>) {
  // Switches only the input's `type`, so the typed text survives. `type` and `end` follow `props`
  // below, while `autoComplete` precedes them, so a caller can set "new-password".
  const [isShown, setIsShown] = useState(false)
  return (
    <TextField
      autoComplete="current-password"
      // A phone's keyboard would begin a visible password with a capital.
      autoCapitalize="none"
      {...props}
      type={isShown ? 'text' : 'password'}
      end={
        <IconButton
          isPlain
          label={isShown ? 'Ocultar contraseña' : 'Mostrar contraseña'}
          icon={isShown ? <EyeOff /> : <Eye />}
          onClick={() => setIsShown(!isShown)}
        />
      }
    />
  )
}

export function TextArea({
  label,
  isLabelHidden,
  hint,
  doubt,
  error,
  className,
  onChange,
  ...props
}: OwnProps & Omit<ComponentProps<'textarea'>, keyof OwnProps>) {
  // Three rows are the default, which a caller's `rows` replaces.
  return (
    <Field {...{ label, isLabelHidden, hint, doubt, error, className }}>
      {(control) => (
        <textarea
          rows={3}
          {...props}
          {...control}
          onChange={(event) => onChange(event.target.value)}
          className={cx(inputClass, 'py-3')}
        />
      )}
    </Field>
  )
}
