/*
 * Draws a list of labelled figures as cards; callers choose the columns and hand over values that
 * are already text.
 */
import type { LucideIcon } from 'lucide-react'
import { cx } from '@/ui/cx'

export interface Tile {
  /**
   * Also the React key, so labels must differ within one list.
   */
  label: string
  Icon: LucideIcon
  /**
   * Shown as it is: formatting, and any sign for a missing figure, is the caller's task.
   */
  value: string
  /**
   * If absent or empty, its paragraph is left out.
   */
  caption?: string
}

/** The platform's figures, side by side. `className` sets the columns. */
export function Tiles({ tiles, className }: { tiles: Tile[]; className: string }) {
  return (
    <ul aria-label="Cifras" className={cx('grid gap-3 lg:gap-4', className)}>
      {tiles.map(({ label, Icon, value, caption }) => (
        <li
          key={label}
          className="grid content-between rounded-card border border-line bg-panel p-4 lg:p-5"
        >
          <p className="flex items-center gap-2 text-note font-medium text-soft">
            <Icon className="size-4.5 shrink-0 text-accent" />
            {label}
          </p>
          <p className="mt-2 text-title lg:text-figure">{value}</p>
          {caption && <p className="mt-1 text-note text-faint">{caption}</p>}
        </li>
      ))}
    </ul>
  )
}
