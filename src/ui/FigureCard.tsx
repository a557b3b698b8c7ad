import type { ReactNode } from 'react'
import { Card } from './Card'
import { cx } from './cx'

export interface KeyFigure {
  label: string
  value: ReactNode
  note?: ReactNode
  /** The colour of the value, where it tells something: "text-coin". */
  colour?: string
  /** Leads to what the figure counts. */
  onPress?: () => void
}

/** Figures that belong together: side by side where there is room, else line by line. */
export function FigureCard({ figures }: { figures: readonly KeyFigure[] }) {
  return (
    <Card className="@container p-2!">
      <div className="grid @xl:auto-cols-fr @xl:grid-flow-col">
        {figures.map(({ label, value, note, colour, onPress }) => {
          const Box = onPress ? 'button' : 'div'
          return (
            <Box
              key={label}
              type={onPress && 'button'}
              onClick={onPress}
              className={cx(
                'grid min-h-11 grid-cols-[1fr_auto] content-center items-center gap-x-3 rounded-field px-3 py-1.5 text-left',
                '@xl:grid-cols-1 @xl:content-start @xl:gap-y-1 @xl:py-3',
                onPress && 'transition-colors duration-150 hover:bg-raised',
              )}
            >
              <span className="font-medium text-soft @xl:text-note">{label}</span>
              <span className={cx('row-span-2 text-title @3xl:text-figure', colour)}>{value}</span>
              {note && <span className="text-note text-faint">{note}</span>}
            </Box>
          )
        })}
      </div>
    </Card>
  )
}
