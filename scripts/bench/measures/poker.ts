/*
 * Measures the poker screens as Maria sees them: a lobby with 300 tables, and a hand against Luis
 * at table 200000. Each measure first puts its tables into the backend's world, then drives the
 * phone and pairs the times with their aims. Luis has no browser of his own here: his deeds are
 * sent with his token from Maria's page, so one clock times both the request and its result.
 */
import { newPoker, type PokerRoom, toChips } from '../../../backend/games/poker/pokerRoom.ts'
import { newRoom } from '../../../backend/games/room.ts'
import { PEOPLE } from '../../../backend/server/people.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const { maria, luis } = PEOPLE

/**
 * An even code makes a table for coins, an odd one for fires: 200000 is for coins, 200001 for
 * fires. Without players, stakes and seats stay empty.
 */
const tableOf = (code: number, player_ids: string[]) =>
  newRoom<PokerRoom>({
    game_type: 'poker',
    code: String(code),
    name: `Mesa ${code}`,
    host_id: luis.id,
    player_ids,
    max_players: 9,
    mode: code % 2 === 0 ? 'coins' : 'fires',
    stakes: Object.fromEntries(player_ids.map((id) => [id, 500])),
    poker: {
      ...newPoker('no_limit', 5, 10),
      seats: player_ids.map((userId, seat) => ({ seat, userId, stack: toChips(500) })),
    },
  })

/** Runs in the page: the time from the opponent's call, over the same connection, until `shown`. */
async function timeOpponent([deed, shown]: readonly [string, string]): Promise<number> {
  // Playwright sends this function to the page as text, so it can use nothing from this module:
  // the table's code and the token of Luis are written out.
  const start = performance.now()
  await fetch(`/api/poker/tables/200000/${deed}`, {
    method: 'POST',
    headers: { authorization: 'Bearer token-luis', 'content-type': 'application/json' },
    body: JSON.stringify({ action_type: 'call' }),
  })
  while (!document.querySelector(shown)) await new Promise(requestAnimationFrame)
  // Frame callbacks run before the frame is painted, so a further task gives the browser the
  // chance to draw the change first.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}

export const measures: Measure[] = [
  {
    name: 'Poker: a lobby with 300 tables',
    as: 'maria',
    prepare: ({ rooms }) =>
      void rooms.push(...Array.from({ length: 300 }, (_, place) => tableOf(200_000 + place, []))),
    async take(phone) {
      const { content } = await phone.visit('/poker/lobby', '[role=listitem]')
      const filtering = await phone.timeUntil(
        '[role=listitem]:first-child [aria-label=Fuegos]',
        (page) => page.getByLabel('Todas las monedas').selectOption('fires'),
      )
      return {
        content: ms(content, AIMS.content),
        'filtering, with its read': ms(filtering, AIMS.outcome),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
  {
    name: 'Poker: a hand',
    as: 'maria',
    prepare: ({ rooms }) => void rooms.push(tableOf(200_000, [luis.id, maria.id])),
    async take(phone) {
      const { content } = await phone.visit('/poker/table/200000', '.poker-table')
      const { page } = phone
      const dealing = await page.evaluate(timeOpponent, ['start-hand', '.poker-face'] as const)
      const calling = await page.evaluate(timeOpponent, ['action', '[role=timer]'] as const)
      // The object below is evaluated from top to bottom, so the amount is open before the bet is
      // sent.
      const press = (look: string) => phone.answerTo(() => page.tap(`[data-look=${look}]`))
      return {
        content: ms(content, AIMS.content),
        "the opponent's deal": ms(dealing, AIMS.outcome),
        "the opponent's call": ms(calling, AIMS.outcome),
        'opening the amount': ms(await press('open'), AIMS.tap),
        'a bet': ms(await press('send'), AIMS.tap),
      }
    },
  },
]
