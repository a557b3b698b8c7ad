/*
 * Times a full inbox: opening it from the lobby, marking a message as read, and scrolling. The
 * opening is timed by a function that runs inside the page, the rest through the phone's own
 * methods.
 */
import { PEOPLE } from '../../../backend/server/people.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const OPENING_AIM_MS = 300

/** Runs in the page: gives the time from the press until the first messages are painted. */
async function timeOpening(button: HTMLElement): Promise<number> {
  // The function is sent to the page as text, so it can't use anything from this module.
  const start = performance.now()
  button.click()
  // Looks once per frame, and would never end for a user without messages.
  while (!document.querySelector('[role=dialog] li')) await new Promise(requestAnimationFrame)
  // Frame callbacks run before the paint; a timer set there lets the browser paint before the
  // clock is read.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}

export const measures: Measure[] = [
  {
    name: 'An inbox of 1,000 messages',
    as: 'luis',
    prepare: ({ inboxMessages }) => {
      // Every third message is unread, from number 0 on: 334 in all. Number 0 is also the newest,
      // so the message tapped below is an unread one.
      for (let number = 0; number < 1000; number++) {
        inboxMessages.push({
          id: `aviso-${number}`,
          user_id: PEOPLE.luis.id,
          title: `Pedido #${number}`,
          content: 'Un cliente acaba de pagar su pedido en tu tienda.',
          category: 'commerce',
          is_read: number % 3 > 0,
          created_at: new Date(Date.now() - number * 3_600_000).toISOString(),
        })
      }
    },
    async take(phone) {
      await phone.visit('/lobby', '[aria-label^="Mensajes ("]')
      // Users look at the lobby for a moment before they open the messages.
      await phone.page.waitForTimeout(4000)
      const opening = await phone.page.getByTitle('Mensajes').evaluate(timeOpening)
      await phone.page.waitForTimeout(1000)
      const reading = await phone.answerTo((page) => page.getByText('Pedido #0').tap())
      return {
        opening: ms(opening, OPENING_AIM_MS),
        'marking one as read': ms(reading, AIMS.tap),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
]
