import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'
import { Spinner } from './Spinner'
import { useFocusBack } from './useFocusBack'

type Look = 'main' | 'quiet' | 'plain' | 'danger'

const LOOKS: Record<Look, string> = {
  main: 'bg-accent text-on-accent not-disabled:hover:brightness-110',
  quiet: 'border border-line bg-raised text-ink not-disabled:hover:border-faint',
  plain: 'text-accent not-disabled:hover:underline',
  danger: 'border border-bad/40 bg-raised text-bad not-disabled:hover:border-bad',
}

export interface ButtonLook {
  look?: Look
  size?: 'normal' | 'small'
  isWide?: boolean
}

/** The look of a button, for links that should look like one. */
export const buttonClass = ({ look = 'main', size = 'normal', isWide = false }: ButtonLook = {}) =>
  cx(
    'inline-flex items-center justify-center gap-2 rounded-full text-center font-semibold',
    'transition-[filter,border-color,opacity,scale] duration-150 active:scale-[0.98]',
    'disabled:opacity-50 [&>svg]:size-[1.25em] [&>svg]:shrink-0',
    size === 'small'
      ? // The area that a finger can press is 44 px high all the same.
        'relative min-h-9 px-4 text-note after:absolute after:inset-x-0 after:-inset-y-1'
      : 'min-h-12 px-5 py-2.5',
    isWide && 'w-full',
    LOOKS[look],
  )

export type ButtonProps = Omit<ComponentProps<'button'>, 'className'> &
  ButtonLook & {
    icon?: ReactNode
    /**
     * Shows that its work is under way, and takes no press meanwhile. A button with `isBusy` sends
     * something, so it counts as one that has to be read before it is pressed.
     */
    isBusy?: boolean
    className?: string
  }

export function Button({
  ref,
  look,
  size,
  isWide,
  icon,
  isBusy,
  disabled,
  className,
  children,
  ...props
}: ButtonProps) {
  const button = useFocusBack<HTMLButtonElement>(disabled || isBusy, ref)
  return (
    <button
      ref={button}
      type="button"
      data-weighty={isBusy !== undefined || look === 'danger' || undefined}
      {...props}
      disabled={disabled || isBusy}
      aria-busy={isBusy || undefined}
      className={cx(buttonClass({ look, size, isWide }), className)}
    >
      {isBusy ? <Spinner className="size-4" /> : icon}
      {children}
    </button>
  )
}
