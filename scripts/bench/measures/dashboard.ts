/*
 * Times a store's dashboard and its order desk with a long sales history. The first measure comes
 * from the shared `visit`; the second fills the world with past orders, then accepts an order,
 * turns a page of the history and searches it.
 */
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'
import { visit } from '../visit.ts'

const DASHBOARD = '/store/la-espiga/dashboard'
const PAST_ORDER = 'table[aria-label="Historial de ventas"] tbody tr'
const HOUR_MS = 3_600_000

function tenThousandOrders({ orders }: World) {
  // Only completed orders without a transport status serve as models, so the copies add to the
  // past and not to the open work.
  const sold = orders.filter(
    ({ status, transport_status }) => status === 'completed' && !transport_status,
  )
  while (orders.length < 10_000) {
    // One number drives the whole row. With 12 orders the first copy gets invoice 13 and is 13
    // hours old; the last gets 10,000 and lies about 417 days back.
    const invoice_number = orders.length + 1
    orders.push({
      ...sold[invoice_number % sold.length]!,
      id: `past-${invoice_number}`,
      invoice_number,
      created_at: new Date(Date.now() - invoice_number * HOUR_MS).toISOString(),
    })
  }
}

export const measures: Measure[] = [
  visit(DASHBOARD, {
    as: 'luis',
    content: 'main h2',
    tap: (page) => page.getByRole('button', { name: 'Productos', exact: true }),
  }),
  {
    name: 'the order desk with 10,000 orders',
    as: 'luis',
    prepare: tenThousandOrders,
    async take(phone) {
      const { content } = await phone.visit(`${DASHBOARD}?tab=orders`, PAST_ORDER)
      // Needs an order that still waits to be accepted. The copies are all completed, so it has to
      // come from the seeded ones.
      const step = await phone.answerTo((page) =>
        page.getByRole('button', { name: 'Aceptar', exact: true }).tap(),
      )
      const turn = await phone.answerTo((page) =>
        page.getByRole('button', { name: 'Sig. →' }).tap(),
      )
      await phone.page.getByLabel('Buscar en el historial').tap()
      const letter = await phone.answerTo((page) => page.keyboard.type('rivas', { delay: 300 }))
      return {
        content: ms(content, AIMS.contentOfDesk),
        'a step of an order': ms(step, AIMS.tap),
        'the next page': ms(turn, AIMS.tap),
        'a letter of a search': ms(letter, AIMS.tap),
      }
    },
  },
]
