import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  type ChartConfiguration,
  DoughnutController,
  Filler,
  LinearScale,
  LineController,
  LineElement,
  PointElement,
  Tooltip,
} from 'chart.js'
import { useEffect, useRef } from 'react'
import { type Paint, paintAt } from './colours'

Chart.register(BarController, LineController, DoughnutController, CategoryScale, LinearScale)
Chart.register(ArcElement, BarElement, LineElement, PointElement, Filler, Tooltip)
Chart.defaults.font.family = 'Figtree, sans-serif'
Chart.defaults.animation = false
Chart.defaults.maintainAspectRatio = false

/** A chart that fills its parent, and is drawn again when the theme changes. */
export function ChartCanvas({ configure }: { configure: (paint: Paint) => ChartConfiguration }) {
  const ref = useRef<HTMLCanvasElement>(null)
  useEffect(() => {
    const canvas = ref.current!
    const draw = () => new Chart(canvas, configure(paintAt(canvas)))
    let chart = draw()
    const theme = new MutationObserver(() => {
      chart.destroy()
      chart = draw()
    })
    theme.observe(document.documentElement, { attributeFilter: ['data-theme'] })
    return () => {
      theme.disconnect()
      chart.destroy()
    }
  }, [configure])
  // Out of the flow: its last width would keep the card from getting narrower.
  return <canvas ref={ref} aria-hidden className="absolute inset-0 max-w-full" />
}
