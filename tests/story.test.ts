import { PEOPLE } from '../backend/server/people.ts'
import { button, expect, signInAs, test } from './app.ts'

test.beforeEach(({ page }) => signInAs(page, 'maria'))

test('the campaign opens mission by mission, and names what a refused start is about', async ({
  page,
  backend,
}) => {
  backend.world.storyPlayed[PEOPLE.maria.id] = { m1: { best_time_ms: 61_200 } }
  await page.goto('/story')
  await expect(page.getByText('0/2 Capítulos')).toBeVisible()
  await expect(page.getByText('1/5 Misiones')).toBeVisible()
  await expect(page.getByText('Mejor tiempo: 61.2s')).toBeVisible()
  await expect(button(page, 'Repetir')).toBeEnabled()

  const lockedChapter = page.getByRole('button', { name: /El valle sin luz/ })
  await lockedChapter.click({ force: true })
  await expect(page.getByRole('heading', { name: 'El servidor dormido' })).toBeVisible()

  const said: string[] = []
  page.on('dialog', (dialog) => {
    said.push(dialog.message())
    void dialog.accept()
  })
  // Somebody else's phone, or a reset: the list still shows the mission as open.
  backend.world.storyPlayed = {}
  await button(page, 'Jugar').click()
  await expect.poll(() => said).toEqual(['Completa antes la misión anterior'])
  await expect(page).toHaveURL(/\/story$/)
})
