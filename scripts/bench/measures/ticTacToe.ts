/*
 * Measures La Vieja on Maria's phone: a lobby with 300 rooms, and a game against Luis in room
 * 200000. The rooms are put into the world before the visit. In the game, Maria starts and takes
 * the centre; only then is the move of Luis sent from her page with his token, and timed until his
 * mark shows.
 */
import type { Page } from '@playwright/test'
import { newRoom } from '../../../backend/games/room.ts'
import { duelFor, type DuelRoom } from '../../../backend/games/tictactoe/duel.ts'
import { PEOPLE } from '../../../backend/server/people.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const { maria, luis } = PEOPLE

/**
 * `more` is spread last, so it replaces the defaults: the game below makes Maria the host that
 * way.
 */
const roomOfLuis = (code: number, more?: Partial<DuelRoom>) =>
  newRoom<DuelRoom>({
    ...duelFor(1),
    game_type: 'tictactoe',
    code: String(code),
    host_id: luis.id,
    player_ids: [luis.id],
    mode: code % 2 === 0 ? 'coins' : 'fires',
    ...more,
  })

/**
 * Runs in the page: the time from the opponent's move, over the same connection, until it shows.
 */
async function timeOpponentsMove(): Promise<number> {
  // This runs in the page and can use nothing from this module, so the room and the token are
  // written out.
  const start = performance.now()
  await fetch('/api/tictactoe/room/200000/move', {
    method: 'POST',
    headers: { authorization: 'Bearer token-luis', 'content-type': 'application/json' },
    body: JSON.stringify({ row: 0, col: 0 }),
  })
  // The label of a cell ends with its mark, so this finds the first O anywhere on the board. The
  // loop has no limit of its own; the runner closes the browser after 180 s.
  while (!document.querySelector('[aria-label$=": O"]')) await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}

const centre = (page: Page) => page.getByLabel('Fila 2, columna 2')

export const measures: Measure[] = [
  {
    name: 'La Vieja: a lobby with 300 rooms',
    as: 'maria',
    prepare: ({ rooms }) =>
      void rooms.push(...Array.from({ length: 300 }, (_, place) => roomOfLuis(200_000 + place))),
    async take(phone) {
      const { content } = await phone.visit('/tictactoe/lobby', '[role=listitem]')
      const filtering = await phone.answerTo((page) => page.getByText('💰 Coins').tap())
      // Back to all rooms, so that the scrolling below does not run over the filtered half.
      await phone.answerTo((page) => page.getByText('Todos').tap())
      return {
        content: ms(content, AIMS.content),
        filtering: ms(filtering, AIMS.tap),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
  {
    name: 'La Vieja: a game',
    as: 'maria',
    prepare({ rooms }) {
      const room = roomOfLuis(200_000, { host_id: maria.id, player_ids: [maria.id, luis.id] })
      // Luis has no browser to join with, so the room is stored as if he were there: ready,
      // connected and last seen at a time later than any clock can show.
      room.tictactoe.is_guest_ready = true
      room.connections.bench = luis.id
      room.looked_at[luis.id] = Infinity
      rooms.push(room)
    },
    async take(phone) {
      const { content } = await phone.visit('/tictactoe/room/200000', '[aria-label=Tablero]')
      await phone.page.getByText('Iniciar Partida').first().tap()
      // Tapping the centre before Maria's turn has come would measure a tap without a move.
      await phone.page.getByText('¡Es tu turno!').waitFor()
      // Players look at the board before they move.
      await phone.page.waitForTimeout(1000)
      const press = await phone.answerTo((page) => centre(page).tap())
      return {
        content: ms(content, AIMS.content),
        'a move': ms(press, AIMS.tap),
        "the opponent's move": ms(await phone.page.evaluate(timeOpponentsMove), AIMS.outcome),
      }
    },
  },
]
