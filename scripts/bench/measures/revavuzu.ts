import { gameFrames } from '../gameFrames.ts'

export const measures = [
  gameFrames({ name: 'Revavuzu: its menu', as: 'maria', path: '/defender', content: 'h1' }),
]
