/*
 * Times a store's economy page and the making of two PDF files on a day with many sales. `take`
 * opens each page, chooses a report, and leaves the timing of the file itself to `timeToSave`.
 */
import type { Page } from '@playwright/test'
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const DASHBOARD = '/store/la-espiga/dashboard'
const REPORT_MS = 5000

function thousandSalesToday({ orders }: World) {
  const sold = orders.filter(({ status }) => status === 'completed')
  for (let count = 0; count < 1000; count++) {
    // Each copy is one millisecond older than the one before, so all 1,000 lie within the last
    // second. The invoice numbers follow the growing length of the list.
    orders.push({
      ...sold[count % sold.length]!,
      id: `today-${count}`,
      invoice_number: orders.length + 1,
      created_at: new Date(Date.now() - count).toISOString(),
    })
  }
}

async function timeToSave(page: Page, name: string) {
  const button = page.getByRole('button', { name })
  // A trial tap waits until the button can be pressed but doesn't press it, so that this wait
  // stays out of the figure.
  await button.tap({ trial: true })
  const start = performance.now()
  // Listens for the download before tapping, or a quick one could be missed. The long timeout lets
  // a slow report give a figure above its aim instead of an error.
  await Promise.all([page.waitForEvent('download', { timeout: 60_000 }), button.tap()])
  return performance.now() - start
}

export const measures: Measure[] = [
  {
    name: 'the economy with 1,000 sales',
    as: 'luis',
    prepare: thousandSalesToday,
    async take(phone) {
      const totals = '[aria-label="Totales del período"]'
      const { content } = await phone.visit(`${DASHBOARD}?tab=economy`, totals)
      await phone.page.getByText('Informe de Ventas (PDF)').tap()
      await phone.page.getByText('Detalle completo').tap()
      const detail = await timeToSave(phone.page, 'Exportar PDF')
      await phone.visit(`${DASHBOARD}?tab=reports`, '[aria-label="Cifras del período"]')
      await phone.page.getByRole('button', { name: /^Estado de caja/ }).tap()
      const close = await timeToSave(phone.page, 'Descargar PDF')
      return {
        content: ms(content, AIMS.content),
        'the detailed report, with its writer': ms(detail, REPORT_MS),
        'the day close': ms(close, REPORT_MS),
      }
    },
  },
]
