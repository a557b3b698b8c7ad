/*
 * Times a store's customer register on a phone: its first rows, paging, searching, reading an
 * address book, and the customer dialog on the dashboard. The world is filled up to 10,000
 * customers, while the address book is built in memory and handed to the file input.
 */
import type { World } from '../../../backend/server/world.ts'
import { neighbour } from '../../../backend/store_finance/customerSeed.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const DASHBOARD = '/store/la-espiga/dashboard'

function tenThousandCustomers({ storeCustomers }: World) {
  // The current length is the number of the next neighbour, so numbering goes on where the seeded
  // customers end.
  while (storeCustomers.length < 10_000) storeCustomers.push(neighbour(storeCustomers.length))
}

/** An address book in Google's format. Each contact has a note of two lines. */
const addressBook = () =>
  [
    'First Name,Middle Name,Last Name,Notes,E-mail 1 - Value,Phone 1 - Value',
    ...Array.from(
      { length: 5000 },
      (_, number) =>
        `Ana,,Gil ${number},"Una nota,\nlarga",ana${number}@correo.example,0414-${1_000_000 + number}`,
    ),
  ].join('\n')

export const measures: Measure[] = [
  {
    name: 'the register with 10,000 customers',
    as: 'luis',
    prepare: tenThousandCustomers,
    async take(phone) {
      const { content } = await phone.visit(`${DASHBOARD}?tab=clients`, 'tbody tr')
      const paging = await phone.answerTo((page) =>
        page.getByRole('button', { name: 'Siguiente' }).first().tap(),
      )
      const typing = await phone.answerTo((page) =>
        page.getByLabel('Buscar clientes').pressSequentially('elena'),
      )
      // Built before the timing starts, so that making 5,000 contacts doesn't count as reading
      // them. The quoted notes hold a comma and a line break, so a reader can't simply split the
      // text at either.
      const file = { name: 'agenda.csv', mimeType: 'text/csv', buffer: Buffer.from(addressBook()) }
      const reading = await phone.timeUntil('[role=dialog]', (page) =>
        page.locator('input[accept=".csv"]').setInputFiles(file),
      )
      // A new visit leaves the dialog of the address book behind before another dialog is timed.
      await phone.visit(DASHBOARD, 'main h2')
      const dialog = await phone.timeUntil('[role=dialog] tbody tr', (page) =>
        page.getByText('Clientes registrados').tap(),
      )
      return {
        content: ms(content, AIMS.contentOfDesk),
        'the next page': ms(paging, AIMS.tap),
        'a typed letter': ms(typing, AIMS.tap),
        'reading 5,000 contacts': ms(reading, AIMS.outcome),
        'the first rows of the dialog': ms(dialog, AIMS.outcome),
      }
    },
  },
]
