import type { ComponentProps, ReactNode } from 'react'
import { cx } from './cx'

export function Card({ className, ...props }: ComponentProps<'div'>) {
  return (
    <div {...props} className={cx('rounded-card border border-line bg-panel p-4', className)} />
  )
}

/** A card that is one big button. */
export function CardButton({ className, ...props }: ComponentProps<'button'>) {
  return (
    <button
      type="button"
      {...props}
      className={cx(
        'min-w-0 rounded-card border border-line bg-panel p-4 text-left transition-colors duration-150 hover:border-faint',
        className,
      )}
    />
  )
}

/** A part of a screen: its title, one action beside it if needed, and its content. */
export function Section({
  title,
  action,
  className,
  children,
}: {
  title: ReactNode
  action?: ReactNode
  className?: string
  children: ReactNode
}) {
  return (
    <section className={cx('grid min-w-0 gap-3', className)}>
      <div className="flex min-h-8 items-center justify-between gap-3">
        <h2 className="text-section">{title}</h2>
        {action}
      </div>
      {children}
    </section>
  )
}

/** A number that matters, under its name. */
export function Stat({
  label,
  value,
  note,
  className,
}: {
  label: ReactNode
  value: ReactNode
  note?: ReactNode
  className?: string
}) {
  return (
    <Card className={className}>
      <div className="text-note font-medium text-soft">{label}</div>
      <div className="mt-1 text-title">{value}</div>
      {note && <div className="mt-1 text-note text-faint">{note}</div>}
    </Card>
  )
}
