/*
 * Measures the public landing page without a user: an ordinary visit with a tap, the first view
 * with its picture, and the making of a PDF with 120 bingo cards.
 */
import { AIMS, type Measure, ms } from '../measure.ts'
import { visit } from '../visit.ts'

const firstView: Measure = {
  name: 'landing, first view',
  async take(phone) {
    const { content, requests } = await phone.visit('/', '#first-view h1')
    // The title counts as shown only at the later of two moments: found in the page, and first
    // content painted.
    const firstPaint = await phone.page.evaluate(
      () => performance.getEntriesByName('first-contentful-paint')[0]!.startTime,
    )
    return {
      title: ms(Math.max(content, firstPaint), 1000),
      picture: ms(requests.find(({ path }) => path === '/pictures/street.svg')!.end, 1500),
      'frame while scrolling': ms(await phone.fling(), AIMS.frame),
    }
  },
}

const bingoCards: Measure = {
  name: 'landing, 120 bingo cards',
  async take(phone) {
    await phone.visit('/', '#bingo-card-count')
    const { page } = phone
    await page.getByLabel('Cantidad de cartones:').fill('120')
    const start = performance.now()
    // The wait for the download starts before the key is pressed, so a quick download cannot be
    // missed.
    await Promise.all([page.waitForEvent('download'), page.keyboard.press('Enter')])
    return { 'PDF, with its writer': ms(performance.now() - start, 3000) }
  },
}

export const measures = [
  visit('/', {
    content: 'h1',
    tap: (page) => page.getByRole('link', { name: 'Ver Más Detalles' }),
  }),
  firstView,
  bingoCards,
]
