/*
 * Draws plots and rings on a canvas that loads late, and gives the same figures as HTML beside it.
 * Each chart passes `ChartCanvas` a function that builds the configuration once the theme's
 * colours can be resolved at the canvas. Legend and list pick their colours by index, as the
 * configurations do, so both must see the series or slices in the same order.
 */
import { Suspense } from 'react'
import { cx } from '@/ui/cx'
import { Skeleton } from '@/ui/Skeleton'
import { paletteColour, seriesColour } from './chart/colours'
import {
  type Plot,
  plotConfiguration,
  type Series,
  type Slice,
  slicesConfiguration,
} from './chart/configurations'
import { lazyPart } from './lazyPart'

export type { Series, Slice }

/**
 * `configurations` takes only types from chart.js, so it is this import that brings in the library
 * itself.
 */
const ChartCanvas = lazyPart(() => import('./chart/ChartCanvas').then((m) => m.ChartCanvas))

/**
 * The colour may be a CSS variable here, as it styles an element and not the canvas. The dot is
 * hidden from screen readers because the name beside it says enough.
 */
const Dot = ({ colour }: { colour: string }) => (
  <span aria-hidden className="size-2.5 shrink-0 rounded-full" style={{ background: colour }} />
)

/** Bars, lines or both over shared labels, in the theme's colours. Several series get a legend. */
export function Chart({
  title,
  className = 'h-64',
  ...plot
}: Plot & {
  /** For screen readers, which get the figures as a table. */
  title: string
  /** Sets the chart's height. */
  className?: string
}) {
  // The table has a row for each label. A series with fewer values than labels shows the formatted
  // 0 in the rest, so that each row has a cell for each series.
  const { labels, series, format } = plot
  return (
    <div className="relative grid min-w-0 gap-2">
      {series.length > 1 && (
        <div aria-hidden className="flex flex-wrap gap-x-4 gap-y-1 text-note text-soft">
          {series.map(({ name, colour }, index) => (
            <span key={name} className="flex items-center gap-2">
              <Dot colour={seriesColour(colour, index)} />
              {name}
            </span>
          ))}
        </div>
      )}
      <div className={cx('relative overflow-hidden', className)}>
        <Suspense fallback={<Skeleton className="size-full" />}>
          <ChartCanvas configure={(paint) => plotConfiguration(plot, paint)} />
        </Suspense>
      </div>
      <div className="sr-only">
        <table aria-label={title}>
          <tbody>
            {labels.map((label, row) => (
              <tr key={row}>
                <th scope="row">{label}</th>
                {series.map(({ name, values }) => (
                  <td key={name}>{`${name}: ${format(values[row] ?? 0)}`}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </div>
  )
}

/** A ring of a whole's parts, with each slice's name and amount in a list. */
export function DoughnutChart({
  title,
  slices,
  format,
  hole = 65,
  isListBelow = false,
}: {
  title: string
  /**
   * Their order sets the colours. The palette has ten, so an eleventh slice looks like the first.
   */
  slices: readonly Slice[]
  /**
   * Used just for slices without a `text` of their own.
   */
  format: (value: number) => string
  /** The hole's size in per cent of the ring's; 0 makes a pie. */
  hole?: number
  /**
   * Gives the list the full width, so that it wraps below a larger ring. Otherwise it stands
   * beside the ring while there is room.
   */
  isListBelow?: boolean
}) {
  // List and tooltip both read these texts, so they can't differ. An empty `text` stays empty,
  // since `??` replaces just null and undefined.
  const written = slices.map((slice) => ({ ...slice, text: slice.text ?? format(slice.value) }))
  return (
    <div className="flex min-w-0 flex-wrap items-center justify-center gap-5">
      <div className={cx('relative shrink-0', isListBelow ? 'size-48' : 'size-36')}>
        <Suspense fallback={<Skeleton className="size-full rounded-full" />}>
          <ChartCanvas configure={(paint) => slicesConfiguration(written, hole, paint)} />
        </Suspense>
      </div>
      <ul
        aria-label={title}
        className={cx(
          'grid gap-x-8 gap-y-1.5 text-note',
          isListBelow ? 'w-full grid-cols-[repeat(auto-fit,minmax(12rem,1fr))]' : 'grow basis-48',
        )}
      >
        {written.map(({ name, text }, index) => (
          <li key={index} className="flex items-center gap-2">
            <Dot colour={paletteColour(index)} />
            <span className="min-w-0 flex-1 wrap-anywhere text-soft">{name}</span>
            <span className="font-semibold whitespace-nowrap">{text}</span>
          </li>
        ))}
      </ul>
    </div>
  )
}
