/*
 * Times a card played in Caída, a long Caída lobby, and chips and a spin at roulette. Both Caída
 * measures build on the one room that the world is seeded with: the first starts a match in it,
 * the second copies it 300 times. The roulette measure needs no records of its own.
 */
import type { StoredCaida } from '../../../backend/games/caida/play.ts'
import { newMatch } from '../../../backend/games/caida/rules.ts'
import { PEOPLE } from '../../../backend/server/people.ts'
import type { World } from '../../../backend/server/world.ts'
import { AIMS, type Measure, ms } from '../measure.ts'

const HAND = '[aria-label="Tu mano"] button'
const BOARD = '[aria-label="Tablero"]'

/**
 * Gives the room itself, not a copy, so what a `prepare` sets on it changes the world.
 */
const seededCaida = ({ rooms }: World) => rooms.find(({ id }) => id === 'room-caida') as StoredCaida

export const measures: Measure[] = [
  {
    name: 'Caída: a card',
    as: 'maria',
    prepare(world) {
      const room = seededCaida(world)
      const seats = (['maria', 'miguel'] as const).map((name) => ({ id: PEOPLE[name].id, name }))
      // The players are listed in the same order as the seats of the match.
      room.player_ids = seats.map(({ id }) => id)
      room.caida.match = newMatch(seats, world.chance)
      room.status = 'playing'
    },
    async take(phone) {
      await phone.visit('/caida/room/307518', HAND)
      // `answerTo` gives only its own figure, so the inner time leaves the callback through this
      // variable.
      let seen = 0
      const press = await phone.answerTo(async () => {
        // The event that moves the card reaches all players at the same time.
        const twoCards = `${HAND}:nth-child(2):last-child`
        // The selector matches only when the second button is also the last, so a hand of three
        // has to lose exactly one card.
        seen = await phone.timeUntil(twoCards, (page) => page.locator(HAND).first().tap())
      })
      return { press: ms(press, AIMS.tap), 'until it is seen': ms(seen, AIMS.outcome) }
    },
  },
  {
    name: 'Caída: a lobby of 300 rooms',
    as: 'maria',
    prepare(world) {
      const room = seededCaida(world)
      for (let number = 0; number < 300; number++) {
        const mode = number % 2 ? 'coins' : 'fires'
        // A shallow copy: the rooms differ in id, code and mode, but share the seeded room's
        // nested objects.
        world.rooms.push({ ...room, id: `caida-${number}`, code: String(200_000 + number), mode })
      }
    },
    async take(phone) {
      await phone.visit('/caida/lobby', '[aria-label="Salas de Caída"] button')
      const filtering = await phone.answerTo((page) => page.getByText('💰 Coins').tap())
      return {
        filtering: ms(filtering, AIMS.tap),
        'scrolling: a frame': ms(await phone.fling(), AIMS.frame),
      }
    },
  },
  {
    name: 'Roulette: quick chips and a spin',
    as: 'maria',
    async take(phone) {
      await phone.visit('/roulette/room/640271', BOARD)
      const chips = await phone.answerTo(async (page) => {
        // `nth` counts from zero, so this taps the second to the ninth button of the board.
        for (let place = 1; place <= 8; place++)
          await page.locator(`${BOARD} button`).nth(place).tap()
      })
      // The spin is pressed only once this figure is on the page, so the chips' effect has shown
      // before its timing starts.
      await phone.page.getByText('2.492').waitFor()
      const spin = await phone.answerTo((page) => page.getByText('¡Girar!').tap())
      return { 'a chip': ms(chips, AIMS.tap), spin: ms(spin, AIMS.tap) }
    },
  },
]
