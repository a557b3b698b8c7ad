/*
 * Times two bingo screens on a phone: a lobby crowded with rooms, and a running game seen by its
 * host. Each `prepare` changes the new world's rooms before `take` visits the page, and `take`
 * then reads its figures one after another on that same page. Scrolling comes last, after the
 * search, the filter or the marks have changed what is shown.
 */
import { newBingo, isBingoRoom, type StoredBingoRoom } from '../../../backend/games/bingo/room.ts'
import { drawNumber, holdCards, newRound } from '../../../backend/games/bingo/rules.ts'
import { newRoom } from '../../../backend/games/room.ts'
import { PEOPLE } from '../../../backend/server/people.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

export const measures: Measure[] = [
  {
    name: 'a bingo lobby with 300 rooms',
    as: 'luis',
    prepare({ rooms, users }) {
      // Mixes the rooms: number 0 plays for fires with 90 balls, 1 for coins with 75, 3 for coins
      // with 90. The codes run from 900000 to 900299, so the typed "900" begins all of them.
      for (let number = 0; number < 300; number++) {
        rooms.push(
          newRoom<StoredBingoRoom>({
            game_type: 'bingo',
            code: String(900_000 + number),
            name: 'Bingo',
            host_id: users[number % users.length]!.id,
            max_players: 30,
            mode: number % 2 ? 'coins' : 'fires',
            bingo: newBingo(newRound(number % 3 ? '75' : '90', 'line'), 5, 10),
          }),
        )
      }
    },
    async take(phone) {
      const { content } = await phone.visit('/bingo', 'main [role=listitem]')
      const typing = await phone.answerTo((page) =>
        page.getByRole('searchbox').pressSequentially('900'),
      )
      const filtering = await phone.answerTo((page) =>
        page.getByLabel('Moneda', { exact: true }).press('ArrowDown'),
      )
      return {
        content: ms(content, AIMS.content),
        'a typed letter': ms(typing, AIMS.tap),
        'a filter': ms(filtering, AIMS.tap),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
  {
    name: 'a bingo game with ten cards',
    as: 'valeria',
    prepare({ rooms, chance }) {
      // Takes the first bingo room of the world, which has to be the one with the code in the path
      // below.
      const { round } = rooms.find(isBingoRoom)!.bingo
      holdCards(round, PEOPLE.valeria.id, 10, chance)
      // Counts the numbers already drawn too, so the round ends up with 40 whatever it started
      // with.
      while (round.drawn.length < 40) drawNumber(round, chance)
    },
    async take(phone) {
      const { content } = await phone.visit('/bingo/v2/play/482913', '.bingo-cell')
      const marking = await phone.answerTo(async (page) => {
        // The locator is resolved anew for each tap: once a mark changes a cell's state, the first
        // drawn cell is the next one.
        for (let count = 0; count < 3; count++)
          await page.locator('[data-state=drawn]').first().tap()
      })
      // The host's own screen also gets the number from the back end, as all others do.
      const drawing = await phone.timeUntil('main [aria-live] span', (page) =>
        page.getByTitle('Cantar Número').tap(),
      )
      return {
        content: ms(content, AIMS.content),
        'a mark': ms(marking, AIMS.tap),
        'from the draw until a phone shows it': ms(drawing, AIMS.outcome),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
]
