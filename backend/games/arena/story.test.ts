import { expect, test } from 'vitest'
import { ownBackend } from '../../server/ownBackend.ts'

const { call } = await ownBackend()
const story = (request: string, body?: object) =>
  call('maria', request.replace(' ', ' /story/'), body)

test('a result opens the next mission and keeps the best time, however often it is sent', async () => {
  expect(await story('POST mission/m2/start', {})).toMatchObject({ refused: 403 })
  expect(await story('POST mission/m2/complete', { score: 9, timeMs: 9 })).toMatchObject({
    refused: 403,
  })
  await story('POST mission/m1/start', {})
  await story('POST mission/m1/start', {})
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
