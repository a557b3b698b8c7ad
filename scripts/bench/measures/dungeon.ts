/*
 * Times the frames of a dungeon fight in a mission made up here, which replaces the back end's
 * answer when the mission starts.
 */
import { gameFrames } from '../gameFrames.ts'

const FULL_ROOM = {
  title: 'El núcleo',
  difficulty: 4,
  map_config: { rooms: 1 },
  boss_config: { type: 'primordial_core' },
}

export const measures = [
  gameFrames({
    name: 'Dungeon: a boss and all its guards',
    as: 'maria',
    path: '/story/mission/m1',
    content: 'h1',
    isWide: true,
    // The route has to be in place before the page is reloaded and the mission entered. The space
    // key is then held down and not released here.
    async begin({ page }) {
      // All enemies are in the first room, so that they attack at once.
      await page.route('**/api/story/mission/m1/start', (route) =>
        route.fulfill({ json: { success: true, mission: FULL_ROOM } }),
      )
      await page.reload()
      await page.getByRole('button', { name: 'Entrar al Dungeon' }).click()
      await page.keyboard.down(' ')
    },
  }),
]
