/*
 * Runs the quarter page: links that choose a month, a tracker of milestones, two charts and an
 * upload that is played by a timer. A link's key decides which view shows and which tracker rows
 * stay. `drawCharts` hands back the function that changes the bars, and the upload calls it when
 * its progress is full, so the charts are drawn first. The tracker's rows are filled in the same
 * run, before a click can filter them.
 */
import { all, markCurrent, one } from './elements'
import { drawCharts } from './quarterCharts'

// The script of `/varn/trimestre`. The page stores nothing, and its upload only demonstrates one.

const MONTHS: Record<string, string> = {
  june: 'Junio',
  july: 'Julio',
  august: 'Agosto',
  september: 'Septiembre',
}

/**
 * The month must be spelled as in `MONTHS`, since `showView` compares the two. The priority in
 * lower case becomes a class, accent included: 'Crítica' gives `crítica`.
 */
const MILESTONES = [
  ['Enviar el catálogo mayorista a las 21 sedes', 'Junio', 'Alta'],
  ['Lanzar la campaña del Día del Padre', 'Junio', 'Alta'],
  ['Presentar la colección de graduaciones', 'Julio', 'Media'],
  ['Formar a los asesores de venta al mayor', 'Julio', 'Media'],
  ['Cerrar el inventario para la preventa', 'Agosto', 'Crítica'],
  ['Recorrer las sedes de Oriente y Occidente', 'Agosto', 'Alta'],
  ['Renovar exhibidores y empaques', 'Agosto', 'Baja'],
  ['Abrir la preventa de Navidad', 'Septiembre', 'Alta'],
  ['Medir el trimestre y premiar a las sedes', 'Septiembre', 'Media'],
] as const

function fillTracker(): void {
  const { content } = one<HTMLTemplateElement>('#milestone')
  for (const [task, month, priority] of MILESTONES) {
    // The template's content is copied for each milestone; appending it directly would empty the
    // template after the first row.
    const row = one('tr', document.importNode(content, true))
    row.dataset.of = month
    one('.task', row).textContent = task
    one('.month', row).textContent = month
    one('.priority', row).textContent = priority
    one('.priority', row).classList.add(priority.toLowerCase())
    one('input', row).setAttribute('aria-label', task)
    one('#tracker tbody').append(row)
  }
}

function showView(key: string): void {
  // A key that isn't in `MONTHS`, such as the empty one, leaves `month` undefined: then no row is
  // hidden and the headings speak of the whole quarter.
  const month = MONTHS[key]
  for (const view of all('.view')) view.hidden = view.id !== key
  for (const row of all('#tracker tbody tr'))
    row.hidden = Boolean(month) && row.dataset.of !== month
  one('#tracker h2').textContent = `Cuadro de Mandos (${month ?? 'Global Tracker'})`
  one('#tracker p').textContent = month
    ? `Seguimiento específico de actividades para el mes de ${month}.`
    : 'Vista consolidada de todos los hitos del trimestre Q3.'
}

function setUpNavigation(): void {
  const links = all('[data-month]')
  for (const link of links) {
    link.addEventListener('click', (event) => {
      event.preventDefault()
      markCurrent(links, link)
      showView(link.dataset.month ?? '')
      window.scrollTo(0, 0)
    })
  }
}

function setUpUpload(onDone: () => void): void {
  const finish = () => {
    one('#progress p').textContent = '¡Datos de 21 sedes sincronizados!'
    one('#progress').classList.add('done')
    one('#dashboard').classList.add('glowing')
    setTimeout(() => one('#dashboard').classList.remove('glowing'), 2000)
    onDone()
  }
  // Its listener is removed by the first click, so there is never a second timer filling the same
  // bar.
  const start = () => {
    one('#drop-zone button').hidden = true
    one('#progress').hidden = false
    let percent = 0
    // Fifty steps of 2 fill the bar in about 1.5 seconds. The tick after that stops the timer and
    // finishes, so the full bar is set one tick earlier.
    const timer = setInterval(() => {
      if (percent < 100) {
        percent += 2
        one('#progress .bar').style.width = `${percent}%`
      } else {
        clearInterval(timer)
        finish()
      }
    }, 30)
  }
  // Presses on the button arrive here too, as it lies in the zone.
  one('#drop-zone').addEventListener('click', start, { once: true })
}

setUpNavigation()
const showSales = drawCharts(Object.values(MONTHS))
// One figure for each month, in the order of `MONTHS`, whose values label the bars.
setUpUpload(() => showSales([50, 58, 42, 75]))
fillTracker()
