/*
 * Times the planet game: opening its hub and map, and the frames while its map or deep space is
 * shown or dragged. The measures share a crowded world and `openHub`, which is a figure in the
 * first and only a step on the way in the others.
 */
import { PEOPLE } from '../../../backend/server/people.ts'
import type { World } from '../../../backend/server/world.ts'
import { gameFrames } from '../gameFrames.ts'
import { AIMS, type Measure, ms } from '../measure.ts'
import type { Phone } from '../Phone.ts'

/** Adds two hundred neighbours, and the player's own planet. */
function crowdSpace({ planets }: World): void {
  const [one] = planets
  for (let place = 0; place < 200; place++) {
    // The ids start with scattered numbers, and the place at the end keeps them unique: 0 gives
    // "0-0", 1 gives "7919-1", 2 gives "5831-2". Nested values are shared with the first planet.
    planets.push({ ...one!, id: `${(place * 7919) % 10_007}-${place}`, name: `Mundo ${place}` })
  }
  // A deep copy, so that changes to the player's planet don't reach the neighbours.
  planets.push({ ...structuredClone(one!), id: 'own', user_id: PEOPLE.maria.id })
}

const openHub = (phone: Phone) =>
  phone.timeUntil('nav[aria-label=Planeta]', (page) => page.getByText('Mi Planeta').tap())

const hub: Measure = {
  name: 'Planet: its hub and map',
  as: 'maria',
  prepare: crowdSpace,
  async take(phone) {
    await phone.visit('/defender', 'h1')
    const opening = await openHub(phone)
    const map = await phone.timeUntil('main canvas', (page) => page.getByText('EXPLORAR').tap())
    return { 'hub open': ms(opening, AIMS.outcome), 'map open': ms(map, AIMS.outcome) }
  },
}

/**
 * `as const` keeps "maria" a literal, as a plain string would be too wide for a person's name.
 */
const onPlanet = { as: 'maria', path: '/defender', content: 'h1', prepare: crowdSpace } as const
const openSpace = async (phone: Phone) => {
  await openHub(phone)
  await phone.page.getByText('ATACAR (PVP)').tap()
  await phone.page.getByText('RADAR 3D').waitFor()
}
const dragAbout = async (phone: Phone) => {
  // Drags there and back twice along the diagonal, so the distances cancel out.
  for (const way of [-1, 1, -1, 1]) await phone.drag({ x: way * 250, y: way * 250, speed: 300 })
}

export const measures = [
  hub,
  gameFrames({
    ...onPlanet,
    name: 'Planet: dragging its map',
    async begin(phone) {
      await openHub(phone)
      await phone.page.getByText('EXPLORAR').tap()
      await phone.page.locator('main canvas').first().waitFor()
    },
    play: dragAbout,
  }),
  gameFrames({
    ...onPlanet,
    name: 'Planet: deep space with 200 planets',
    begin: openSpace,
  }),
  gameFrames({
    ...onPlanet,
    name: 'Planet: flying past 200 planets',
    begin: openSpace,
    play: dragAbout,
  }),
]
