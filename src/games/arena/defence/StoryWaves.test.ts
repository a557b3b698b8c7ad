/*
 * Runs StoryWaves against a real DefenderEngine, with time passed in by hand. The helper steps the
 * waves first and the game after them, and removes enemies by emptying the list, so no tower has
 * to shoot.
 */
import { expect, test } from 'vitest'
import type { StoryWave } from '../storyRecords'
import { DefenderEngine } from './DefenderEngine'
import { StoryWaves } from './StoryWaves'

function begin(storyWaves: StoryWave[]) {
  // No drawing happens here, so an empty object will do for the canvas.
  const game = new DefenderEngine({} as HTMLCanvasElement, () => 0)
  const waves = new StoryWaves(storyWaves)
  waves.begin(game)
  /** Returns whether the mission was won in this frame. */
  const step = (ms: number) => {
    const isWon = waves.step(game, ms)
    game.update(ms)
    return isWon
  }
  const kinds = () => game.entities.enemies.map(({ type }) => type)
  const clear = () => (game.entities.enemies = [])
  return { game, step, kinds, clear }
}

test('a mission sends its own waves in groups, each harder than the last, and is won once after the last one', () => {
  const { game, step, kinds, clear } = begin([
    { enemies: [{ type: 'mite_scrap', count: 3 }, {}], interval: 500 },
    { enemies: [] },
    { enemies: [{ type: 'data_serpent' }], interval: 0 },
  ])
  step(499)
  expect(kinds()).toEqual([])
  step(1)
  expect(kinds()).toEqual(['troll', 'troll', 'troll'])
  step(500)
  expect(kinds()).toHaveLength(4)
  clear()
  // A step without time lets the waves notice the empty board; the pause of 3000 ms counts from
  // there.
  step(0)
  step(3000)
  expect(game.wave).toBe(2)
  // An empty wave ends at once.
  step(0)
  step(3000)
  expect(game.wave).toBe(3)
  // An interval of 0 falls back to 1000 ms. The third wave multiplies health by 1 + 0.2 * 2 = 1.4.
  step(1000)
  expect(game.entities.enemies[0]).toMatchObject({ type: 'hacker', maxHp: 50 * 2.8 * 1.4 })
  clear()
  step(0)
  expect(step(2999)).toBe(false)
  // The last pause must also pass before the win.
  expect(step(1)).toBe(true)
  expect(step(1)).toBe(false)
  expect(game.wave).toBe(4)
})

test('a mission without waves uses those of the game', () => {
  const { game, step } = begin([])
  // The waves do nothing here: the game's own timer starts wave 2.
  step(4000)
  expect(game).toMatchObject({ wave: 2, enemiesToSpawn: 5, spawnInterval: 600 })
  step(600)
  expect(game.entities.enemies).toHaveLength(1)
})
