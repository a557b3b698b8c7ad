import { gameFrames } from '../gameFrames.ts'

export const measures = [
  gameFrames({
    name: 'Arena: a match opens',
    as: 'admin',
    path: '/moba/play/482913',
    content: 'h1',
    isWide: true,
  }),
]
