import { gameFrames } from '../gameFrames.ts'

export const measures = [
  gameFrames({
    name: 'Planet: the way to it',
    as: 'maria',
    path: '/defender',
    content: 'h1',
    begin: ({ page }) => page.getByText('Mi Planeta').tap(),
  }),
]
