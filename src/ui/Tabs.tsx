import { Tabs as Base } from '@base-ui/react/tabs'
import type { ReactNode } from 'react'
import { cx } from './cx'

export interface Tab<Value extends string> {
  value: Value
  label: ReactNode
  icon?: ReactNode
}

/** Two or three tabs fill the width (`isEven`); more are chips in a row that scrolls sideways. */
export function Tabs<Value extends string>({
  label,
  tabs,
  value,
  onChange,
  isEven = false,
  isDense = false,
  isTiled = false,
  className,
  children,
}: {
  label: string
  tabs: readonly Tab<Value>[]
  value: Value
  onChange: (value: Value) => void
  isEven?: boolean
  /** Uses smaller chips, where there are too many tabs for one line on a desktop. */
  isDense?: boolean
  /** On a phone, shows four tabs side by side with their icons on top, so that all are in sight. */
  isTiled?: boolean
  className?: string
  /** The content of the chosen tab. */
  children: ReactNode
}) {
  return (
    <Base.Root
      value={value}
      onValueChange={(next) => onChange(next as Value)}
      className={cx('grid min-w-0 gap-4', className)}
    >
      <Base.List
        aria-label={label}
        className={
          isEven
            ? 'flex flex-wrap rounded-[1.7rem] border border-line bg-raised p-1'
            : isTiled
              ? 'grid grid-cols-4 gap-1.5 sm:flex sm:flex-wrap sm:gap-2'
              : 'no-scrollbar flex gap-2 overflow-x-auto sm:flex-wrap'
        }
      >
        {tabs.map((tab) => (
          <Base.Tab
            key={tab.value}
            value={tab.value}
            className={cx(
              'flex min-h-11 items-center justify-center gap-2 rounded-full px-4 font-semibold whitespace-nowrap transition-colors duration-150',
              isDense && 'lg:px-3 lg:text-note',
              isTiled &&
                'max-sm:min-h-14 max-sm:flex-col max-sm:gap-0 max-sm:rounded-field max-sm:px-1 max-sm:text-[0.6875rem] max-sm:leading-tight max-sm:whitespace-normal max-sm:data-active:bg-accent/15 max-sm:data-active:text-ink',
              isEven
                ? 'flex-1 border border-transparent text-soft data-active:border-line data-active:bg-panel data-active:text-ink'
                : 'border border-line bg-raised text-soft data-active:border-accent data-active:bg-accent data-active:text-on-accent',
            )}
          >
            {tab.icon && <span className="max-sm:text-section">{tab.icon}</span>} {tab.label}
          </Base.Tab>
        ))}
      </Base.List>
      <Base.Panel value={value} className="min-w-0 outline-none">
        {children}
      </Base.Panel>
    </Base.Root>
  )
}
