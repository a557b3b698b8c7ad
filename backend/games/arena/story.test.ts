/*
 * Checks the story's rules through requests to a backend of its own, and the defence mission by
 * playing its waves in the real engine. Both tests share one `world`, but use different players,
 * so the progress of one doesn't touch the other's.
 */
import { expect, test } from 'vitest'
import { DefenderEngine } from '@/games/arena/defence/DefenderEngine'
import { StoryWaves } from '@/games/arena/defence/StoryWaves'
import type { StoryMission } from '@/games/arena/storyRecords'
import { ownBackend } from '../../server/ownBackend.ts'
import { PEOPLE } from '../../server/people.ts'

const { call, world } = await ownBackend()
/**
 * Only the first space is replaced: `POST mission/m1/start` becomes `POST
 * /story/mission/m1/start`.
 */
const story = (request: string, body?: object) =>
  call('maria', request.replace(' ', ' /story/'), body)

test('a result opens the next mission, and only the best time is kept', async () => {
  expect(await story('POST mission/m2/start', {})).toMatchObject({ refused: 403 })
  expect(await story('POST mission/m2/complete', { score: 9, timeMs: 9 })).toMatchObject({
    refused: 403,
  })
  await story('POST mission/m1/start', {})
  await story('POST mission/m1/start', {})
  // The equal and the slower result leave 61,200 as the best time, and the mission still counts
  // once.
  for (const timeMs of [61_200, 61_200, 75_000]) {
    await story('POST mission/m1/complete', { score: 6, timeMs })
  }
  const { missions } = await story('GET chapter/c1/missions')
  expect(missions).toMatchObject([
    { id: 'm1', player_status: 'completed', best_time_ms: 61_200 },
    { id: 'm2', player_status: 'available', best_time_ms: 0 },
  ])
  expect(await story('GET progress')).toMatchObject({ progress: { missions_completed: 1 } })
})

test('the substation falls without towers, and holds with three beside the lane', async () => {
  const won = { best_time_ms: 60_000 }
  // Written straight into the state, because m4 stays locked until m3 has been won.
  world.storyPlayed[PEOPLE.luis.id] = { m1: won, m2: won, m3: won }
  const answer = await call('luis', 'POST /story/mission/m4/start', {})
  const { waves_config } = answer.mission as StoryMission
  const isWonWith = (towers: [number, number][]) => {
    const game = new DefenderEngine({} as HTMLCanvasElement)
    const waves = new StoryWaves(waves_config!)
    waves.begin(game)
    for (const cell of towers) expect(game.placeTower(...cell)).toBe(true)
    // Ends with a win when `step` returns true, or with a loss when the engine reports `gameOver`.
    // Each turn plays 16 ms.
    while (!game.gameOver) {
      if (waves.step(game, 16)) return true
      game.update(16)
    }
    return false
  }
  expect(isWonWith([])).toBe(false)
  expect(
    isWonWith([
      [5, 3],
      [3, 4],
      [5, 4],
    ]),
  ).toBe(true)
})
