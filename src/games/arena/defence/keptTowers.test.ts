/*
 * Checks that towers whose saving hangs or is refused with a 401 stay on the device for their own
 * player. A fresh copy of the module stands for each new page, while the stubbed storage carries
 * over between the copies.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stubStorage } from '@/core/stubStorage'
import { savePlanetDefenses } from './calls'

vi.mock('@/core/environment', () => ({ isNativeShell: true }))
vi.mock('./calls', () => ({
  savePlanetDefenses: vi.fn(),
  loadPlanetDefenses: async () => ({ success: true, towers: [] }),
}))

beforeEach(() => {
  stubStorage('localStorage').set('token', 't').set('user', '{"id":"maria"}')
})

/** Loads the module again, as after the phone has dropped the page. */
const loadAnew = () => {
  vi.resetModules()
  return import('./keptTowers')
}

test('towers built without a connection outlast the page and a sign-out, until the back end has them', async () => {
  // Never settles, so the first save hangs and its set stays in storage.
  vi.mocked(savePlanetDefenses).mockReturnValue(new Promise(() => undefined))
  const before = await loadAnew()
  const tower = { type: 'normal' as const, gridX: 2, gridY: 3, level: 4 }
  void before.keepTowers([tower])

  const session = await import('@/core/session/storedSession')
  session.storeSession('t', { id: 'jose' })
  session.adoptStoredSession()
  expect(await before.readTowers(), 'of the next one on the same page').toEqual([])
  session.clearStoredSession()
  session.forgetDrafts()
  session.storeSession('t', { id: 'maria' })

  // The session ends, the player looks up the password, and the phone drops the page.
  const asked = await loadAnew()
  // Imported after the reset, so that the class is the same one that the fresh `keptTowers` sees.
  const { HttpFailure } = await import('@/core/net/failures')
  vi.mocked(savePlanetDefenses).mockRejectedValue(new HttpFailure('POST', '', 401))
  await asked.keepTowers([tower])

  vi.mocked(savePlanetDefenses).mockResolvedValue(undefined)
  const { readTowers } = await loadAnew()
  expect(await readTowers()).toMatchObject([{ tower_type: 'normal', level: 4 }])
  // The read above has also started a send, which removes the stored set once it succeeds.
  await vi.waitFor(async () => expect(await readTowers()).toEqual([]))
  expect(await (await loadAnew()).readTowers()).toEqual([])
})
