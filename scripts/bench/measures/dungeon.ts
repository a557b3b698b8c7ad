import { gameFrames } from '../gameFrames.ts'

export const measures = [
  gameFrames({
    name: 'Dungeon: a mission opens',
    as: 'maria',
    path: '/story/mission/m1',
    content: 'h1',
    isWide: true,
  }),
]
