/*
 * Measures the frames of the defence game late in a game, with twenty towers at work. The towers
 * are put into the world of Luis beforehand; the game is then started by hand and moved ahead in
 * time before the frames count.
 */
import { PEOPLE } from '../../../backend/server/people.ts'
import { gameFrames } from '../gameFrames.ts'

const KINDS = ['basica', 'hielo', 'veneno', 'aoe']
/** Cells beside the lane, from its beginning to its end. */
const CELLS = [
  [1, 4],
  [2, 6],
  [3, 4],
  [5, 4],
  [3, 2],
  [5, 3],
  [4, 1],
  [6, 1],
  [7, 3],
  [8, 1],
  [9, 3],
  [11, 2],
  [9, 4],
  [11, 4],
  [9, 6],
  [11, 6],
  [9, 7],
  [11, 7],
  [12, 9],
  [13, 7],
] as const
/** With this level, the towers only just survive the measured time. */
const LEVEL = 14
const IN_WAVE_12_MS = 275_000

export const measures = [
  gameFrames({
    name: 'Revavuzu: wave 12, 20 towers',
    as: 'luis',
    prepare({ defenders }) {
      // The four kinds take turns along the lane, so twenty cells get five towers of each.
      defenders[PEOPLE.luis.id]!.towers = CELLS.map(([grid_x, grid_y], place) => ({
        tower_type: KINDS[place % KINDS.length]!,
        grid_x,
        grid_y,
        level: LEVEL,
      }))
    },
    path: '/defender',
    content: 'h1',
    async begin(phone) {
      for (const name of ['Mi Planeta', 'MODIFICAR DEFENSAS (TD)', 'EMPEZAR DEFENSA AHORA']) {
        await phone.page.getByText(name).tap()
      }
      // The skip comes after the start of the defence, as there is no running game to move ahead
      // before.
      await phone.skipAhead(IN_WAVE_12_MS)
    },
  }),
]
