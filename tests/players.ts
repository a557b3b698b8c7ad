import type { Page } from '@playwright/test'
import { PEOPLE, type PersonName } from '../backend/server/people.ts'
import { another, expect, test as base } from './app.ts'

export { expect }

export interface Player {
  id: string
  page: Page
  balance: (coin: 'coins' | 'fires') => number
  /** The wallet's movements since this player's browser opened, oldest first. */
  history: () => [type: string | undefined, amount: number][]
  /** Waits until the back end counts the player as present, or as absent. */
  isIn: (code: string, expected?: boolean) => Promise<void>
  /** Takes the network away; `comeBack` returns it. */
  loseSignal: () => Promise<void>
  comeBack: () => Promise<void>
}

/**
 * `await player('maria', '/bingo')` opens a browser for one person, and accepts every question. The
 * games' clock stands still: time passes through `backend.world.clock.pass(ms)`.
 */
export const test = base.extend<{ player: (name: PersonName, path?: string) => Promise<Player> }>({
  player: async ({ browser, baseURL, backend, pageErrors }, provide) => {
    const { world } = backend
    world.clock.hold()
    await provide(async (name, path) => {
      const { id } = PEOPLE[name]
      const earlier = new Set(world.movements)
      const page = await another(browser, baseURL, name)
      page.on('pageerror', (error) => pageErrors.push(String(error)))
      page.on('dialog', (question) => void question.accept())
      if (path) await page.goto(path)
      const connectionsTo = (code: string) =>
        Object.values(world.rooms.find((room) => room.code === code)?.connections ?? {})
      return {
        id,
        page,
        balance: (coin) => world.users.find((user) => user.id === id)![`${coin}_balance`],
        history: () =>
          world.movements
            .filter((line) => line.user_id === id && !earlier.has(line))
            .toReversed()
            .map(({ type, amount }) => [type, Number(amount)]),
        isIn: (code, expected = true) =>
          expect.poll(() => connectionsTo(code).includes(id), { timeout: 20_000 }).toBe(expected),
        async loseSignal() {
          await page.context().setOffline(true)
          backend.dropConnections(id)
        },
        comeBack: () => page.context().setOffline(false),
      }
    })
  },
})
