/*
 * Turns series and slices into Chart.js configurations, without drawing anything. Theme colours
 * pass through `paint` first, because a canvas can't resolve CSS variables. For a plot, each
 * series becomes a dataset and the axes are chosen by its direction; a ring needs one dataset and
 * no axes. Colours follow the index, which keeps them equal to those of the legend outside the
 * canvas.
 */
import type { ChartConfiguration, ChartDataset } from 'chart.js'
import { type ChartColour, type Paint, paletteColour, seriesColour } from './colours'

export interface Series {
  name: string
  /** One for each label. */
  values: readonly number[]
  /** An area is a filled line. By default bars. */
  kind?: 'bar' | 'line' | 'area'
  colour?: ChartColour
}

export interface Plot {
  labels: readonly string[]
  series: readonly Series[]
  /** Formats a value for the tooltip and the axis. */
  format: (value: number) => string
  isHorizontal?: boolean
  /** Gives each bar a colour of its own. */
  isColourful?: boolean
}

export interface Slice {
  name: string
  value: number
  /** Shown in place of the value, such as an amount in the slice's own currency. */
  text?: string
}

const tooltipLook = (paint: Paint) => ({
  backgroundColor: paint('var(--color-raised)'),
  borderColor: paint('var(--color-line)'),
  titleColor: paint('var(--color-ink)'),
  bodyColor: paint('var(--color-ink)'),
  borderWidth: 1,
  padding: 10,
  boxPadding: 4,
  usePointStyle: true,
})

const isBars = ({ kind = 'bar' }: Series) => kind === 'bar'
/**
 * The colour must have been through `paint` already: the result goes to the canvas as it is.
 */
const faded = (colour: string, percent: number) =>
  `color-mix(in srgb, ${colour} ${percent}%, transparent)`

/**
 * Builds the dataset of one series. The values are copied, as Chart.js attaches its own listeners
 * to the arrays it gets. Bars have `order` 1 and lines keep the default 0; Chart.js draws lower
 * orders on top, so lines stay visible over bars.
 */
function toDataset(plot: Plot, index: number, paint: Paint): ChartDataset<'bar' | 'line'> {
  const { name, values, kind = 'bar', colour } = plot.series[index]!
  const own = paint(seriesColour(colour, index))
  const shared = { label: name, data: [...values] }
  if (kind === 'bar') {
    // Bars are paler where lines are drawn over them.
    const fill = plot.series.every(isBars) ? own : faded(own, 45)
    // With `isColourful` the colour goes by the bar's place in the series, and the series' own
    // colour and paleness don't count.
    const backgroundColor = plot.isColourful ? values.map((_, bar) => paletteColour(bar)) : fill
    return { ...shared, backgroundColor, borderRadius: 5, maxBarThickness: 36, order: 1 }
  }
  return {
    ...shared,
    type: 'line',
    borderColor: own,
    borderWidth: 2,
    // A looser curve would dip below zero beside every peak.
    cubicInterpolationMode: 'monotone',
    fill: kind === 'area',
    backgroundColor: faded(own, 14),
    pointBackgroundColor: own,
    pointRadius: values.length > 16 ? 0 : 3,
  }
}

export function plotConfiguration(plot: Plot, paint: Paint): ChartConfiguration {
  const { labels, series, format, isHorizontal, isColourful } = plot
  // One series of bars is enough to make the whole chart a bar chart. Lines still show in it,
  // since their datasets name their own type.
  const hasBars = series.some(isBars)
  const color = paint('var(--color-soft)')
  // Days and hours can be left out between others, names can't.
  const areNames = isHorizontal || isColourful
  const labelAxis = {
    grid: { display: false },
    border: { display: false },
    ticks: areNames
      ? { color, autoSkip: false, maxRotation: 60, font: { size: 11 } }
      : { color, maxRotation: 0, autoSkipPadding: 16 },
  }
  // Holds the amounts, across or upwards depending on the direction.
  const valueAxis = {
    beginAtZero: true,
    grid: { color: paint('var(--color-line)'), drawTicks: false },
    border: { display: false },
    ticks: {
      color,
      padding: 6,
      maxTicksLimit: 6,
      maxRotation: 0,
      // Shortens the axis by dropping empty decimals: "1.250,00" becomes "1.250", while "12,50"
      // stays. The lookahead spares "1,000", where the comma separates thousands. Tooltips keep
      // the full text.
      callback: (value: unknown) => format(Number(value)).replace(/,00(?!\d)/, ''),
    },
  }
  // The labels' axis also guides the pointer: anywhere along a label, the tooltip lists the values
  // of all series there.
  const indexAxis = isHorizontal ? 'y' : 'x'
  return {
    type: hasBars ? 'bar' : 'line',
    data: { labels: [...labels], datasets: series.map((_, at) => toDataset(plot, at, paint)) },
    options: {
      indexAxis,
      interaction: { mode: 'index', axis: indexAxis, intersect: false },
      scales: isHorizontal ? { x: valueAxis, y: labelAxis } : { x: labelAxis, y: valueAxis },
      plugins: {
        tooltip: {
          ...tooltipLook(paint),
          // Keeps the tooltip in the order of the series, whatever the drawing order.
          itemSort: (a, b) => a.datasetIndex - b.datasetIndex,
          callbacks: { label: ({ dataset, raw }) => `${dataset.label}: ${format(Number(raw))}` },
        },
      },
    },
  }
}

/**
 * Needs a `text` for each slice, because the tooltip shows it in place of the number. The borders
 * have the panel's colour, so they look like gaps between the slices.
 */
export function slicesConfiguration(
  slices: readonly Required<Slice>[],
  hole: number,
  paint: Paint,
): ChartConfiguration {
  const configuration: ChartConfiguration<'doughnut'> = {
    type: 'doughnut',
    data: {
      labels: slices.map(({ name }) => name),
      datasets: [
        {
          data: slices.map(({ value }) => value),
          backgroundColor: slices.map((_, index) => paletteColour(index)),
          borderColor: paint('var(--color-panel)'),
        },
      ],
    },
    options: {
      cutout: `${hole}%`,
      plugins: {
        tooltip: {
          ...tooltipLook(paint),
          callbacks: { label: ({ dataIndex }) => slices[dataIndex]!.text },
        },
      },
    },
  }
  // The narrower type above is what allows `cutout`; callers get the general one, as for plots.
  return configuration as ChartConfiguration
}
