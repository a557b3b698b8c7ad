import {
  ArcElement,
  BarController,
  BarElement,
  CategoryScale,
  Chart,
  DoughnutController,
  Legend,
  LinearScale,
  Tooltip,
} from 'chart.js'
import { one } from './elements'

const GOLD = '#c5a059'

/** Draws both charts of the quarter plan. Returns a function that changes the figures of the bars. */
export function drawCharts(months: string[]): (sales: number[]) => void {
  Chart.register(BarController, BarElement, CategoryScale, LinearScale)
  Chart.register(DoughnutController, ArcElement, Legend, Tooltip)
  Chart.defaults.color = '#b0b0b0'
  Chart.defaults.font.family = 'Inter'
  Chart.defaults.maintainAspectRatio = false

  const sales = {
    label: 'Ventas proyectadas (miles de USD)',
    data: [45, 52, 38, 65],
    backgroundColor: GOLD,
    borderRadius: 5,
  }
  const bars = new Chart(one<HTMLCanvasElement>('#sales-chart'), {
    type: 'bar',
    data: { labels: months, datasets: [sales] },
    options: {
      plugins: { legend: { display: false } },
      scales: {
        y: { beginAtZero: true, grid: { color: 'rgba(255, 255, 255, 0.05)' } },
        x: { grid: { display: false } },
      },
    },
  })
  const doughnut = new Chart(one<HTMLCanvasElement>('#lines-chart'), {
    type: 'doughnut',
    data: {
      labels: ['Varn Acero', 'Áurea Plata', 'Áurea Oro'],
      datasets: [
        { data: [55, 30, 15], backgroundColor: ['#0b1933', GOLD, '#ffffff'], borderWidth: 0 },
      ],
    },
    options: { cutout: '70%', plugins: { legend: { position: 'bottom' } } },
  })
  // Drawn again once the fonts are there: a canvas doesn't take them up by itself.
  void document.fonts.ready.then(() => [bars, doughnut].forEach((chart) => chart.update()))

  return (figures) => {
    sales.data = figures
    bars.update()
  }
}
