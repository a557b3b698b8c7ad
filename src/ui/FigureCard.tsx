import type { ReactNode } from 'react'
import { hasFailed, type Read } from '@/ui/lists/Loaded'
import { Card } from './Card'
import { cx } from './cx'

export interface KeyFigure {
  label: string
  value: ReactNode
  note?: ReactNode
  /** The colour of the value, where it means something: "text-coin". */
  colour?: string
  /** Opens what the figure counts. */
  onPress?: () => void
}

/** Figures that belong together: side by side where there is room, else one below the other. */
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
                'grid min-h-11 grid-cols-[1fr_auto] content-center items-center gap-x-3 rounded-field px-3 py-1.5 text-left @max-[22ch]:grid-cols-1',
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

/** A figure under its name, for a card that arranges several by itself. */
export function Figure({
  label,
  value,
  note,
  colour,
  className,
}: Omit<KeyFigure, 'onPress'> & { className?: string }) {
  return (
    <div className={cx('grid min-w-0 content-start gap-1', className)}>
      <span className="text-note font-medium text-soft">{label}</span>
      <span className={cx('text-title wrap-break-word', colour)}>{value}</span>
      {note && <span className="text-note text-faint">{note}</span>}
    </div>
  )
}

/** Figures side by side. A long one, or one in large letters, gets a line of its own. */
export const FigureRows = ({
  className,
  children,
}: {
  className?: string
  children: ReactNode
}) => (
  <div className={cx('flex flex-wrap gap-x-4 gap-y-5 *:min-w-min *:grow *:basis-2/5', className)}>
    {children}
  </div>
)

/** The figure of a read. Without an answer it shows no number: a zero would be taken for true. */
export const figureOf = <Data,>(
  read: Read<Data>,
  count: (data: Data) => Omit<KeyFigure, 'label'>,
) =>
  read.data
    ? count(read.data)
    : { value: '–', note: hasFailed(read) ? 'No se pudo cargar' : 'Cargando…' }
