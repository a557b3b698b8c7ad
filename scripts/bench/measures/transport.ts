/*
 * Measures transport from both sides: Maria orders a first ride, and Carlos looks through a board
 * with 500 requests. The ride is one chain, in which each step needs the screen of the step
 * before: form, destination, price, order. The steps are timed singly, and once more as a whole.
 */
import type { Page } from '@playwright/test'
import { PEOPLE } from '../../../backend/server/people.ts'
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const CARD = 'main [role=listitem]'
const ALTAMIRA = { latitude: 10.4965, longitude: -66.8489 }

async function standInAltamira(page: Page) {
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation(ALTAMIRA)
}

/**
 * Fills the list up to 500 rides in all, going round the open ones. With 12 rides of which 3 are
 * open, the first copy is `request-12`, made from the first open ride. The open rides are picked
 * out before the loop, so copies are not copied again. At least one must be open, or the new
 * entries would have nothing but an id.
 */
function fiveHundredRequests({ rides }: World) {
  const open = rides.filter(({ status }) => status === 'open')
  while (rides.length < 500) {
    rides.push({ ...open[rides.length % open.length]!, id: `request-${rides.length}` })
  }
}

export const measures: Measure[] = [
  {
    name: 'transport: a first ride, from the green button to the order',
    as: 'maria',
    async take(phone) {
      await phone.visit('/games', 'main h1')
      await standInAltamira(phone.page)
      // Storage belongs to the site's origin, so a page of the site must be open before the key
      // can be written. The second visit then loads the application with the key in place. The key
      // is handed over as an argument, because the function runs in the page.
      await phone.page.evaluate(
        (key) => localStorage.setItem(key, 'transport'),
        `green_button_action_${PEOPLE.maria.id}`,
      )
      await phone.visit('/games', 'main h1')
      // The whole includes the pause of a second and the delays between the typed letters, so it
      // is longer than the sum of the steps.
      const start = performance.now()
      const form = await phone.timeUntil('[role=dialog] [role=combobox]', (page) =>
        page.getByTitle('Botón principal QOR').filter({ hasText: '🚗' }).tap(),
      )
      const destination = phone.page.getByPlaceholder('Busca el destino exacto')
      await phone.page.waitForTimeout(1000)
      const typing = performance.now()
      // The clock has started before the first letter, so this figure also contains the typing
      // itself, at 200 ms a letter.
      await destination.pressSequentially('sam', { delay: 200 })
      await phone.page.waitForSelector('[role=option]')
      const search = performance.now() - typing
      const price = await phone.timeUntil('[aria-label="Cotización"]', (page) =>
        page.locator('[role=option]').first().tap(),
      )
      const order = await phone.timeUntil('[aria-label="Oferta"]', (page) =>
        page.getByText('Crear solicitud').tap(),
      )
      return {
        'the form': ms(form),
        'three letters and their places': ms(search),
        'the price': ms(price),
        'the order': ms(order),
        'all of it': ms(performance.now() - start, 30_000),
      }
    },
  },
  {
    name: 'the transport board with 500 requests',
    as: 'carlos',
    prepare: fiveHundredRequests,
    async take(phone) {
      const { content } = await phone.visit('/transport', CARD)
      const frame = await phone.fling()
      const tab = await phone.answerTo((page) => page.getByText('Tiendas', { exact: true }).tap())
      const map = await phone.timeUntil('[aria-label="Punto de destino"]', (page) =>
        page.getByRole('button', { name: 'Ver mapa', exact: true }).first().tap(),
      )
      return {
        content: ms(content, AIMS.content),
        'a frame while scrolling': ms(frame, AIMS.frame),
        'another tab': ms(tab, AIMS.tap),
        'the first map': ms(map),
      }
    },
  },
]
