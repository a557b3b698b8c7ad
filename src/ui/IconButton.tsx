import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { useFocusBack } from './useFocusBack'

/** A round button with only an icon. Screen readers say its label, and a mouse shows it. */
export function IconButton({
  ref,
  disabled,
  label,
  icon,
  count = 0,
  isPlain = false,
  isMain = false,
  className,
  ...props
}: Omit<ComponentProps<'button'>, 'children' | 'title'> & {
  label: string
  icon: ReactNode
  /** How many things are waiting; shown on the corner while above 0. */
  count?: number
  isPlain?: boolean
  /** The main action of a row of buttons, such as sending. */
  isMain?: boolean
}) {
  const button = useFocusBack<HTMLButtonElement>(disabled, ref)
  return (
    <button
      ref={button}
      type="button"
      disabled={disabled}
      title={label}
      aria-label={count > 0 ? `${label} (${count})` : label}
      {...props}
      className={cx(
        'relative grid size-11 shrink-0 place-items-center rounded-full transition-colors duration-150',
        'disabled:opacity-50 aria-busy:animate-pulse [&>svg]:size-5',
        'aria-pressed:border-accent aria-pressed:bg-accent/15 aria-pressed:text-accent',
        isMain
          ? 'bg-accent text-on-accent not-disabled:hover:brightness-110'
          : isPlain
            ? 'text-soft not-disabled:hover:bg-raised not-disabled:hover:text-ink'
            : 'border border-line bg-raised text-soft not-disabled:hover:text-ink',
        className,
      )}
    >
      {icon}
      {count > 0 && (
        <span className="absolute -top-1 -right-1 grid h-5 min-w-5 place-items-center rounded-full bg-bad px-1 text-[0.6875rem] font-bold text-base">
          {count > 99 ? '99+' : count}
        </span>
      )}
    </button>
  )
}
