/*
 * Presses switches, checkboxes, radio buttons and file pickers on the gallery's page, at a phone's
 * and a desktop's width, both on the control and on its words.
 */
import { expect } from './app.ts'
import { test } from './builtGallery.ts'

for (const width of [390, 1280]) {
  test(`drawn controls take a press on their box and on their label, ${width} px wide`, async ({
    page,
  }) => {
    await page.setViewportSize({ width, height: 844 })
    await page.goto('/controles?only=Fields')
    const toggles = [
      { field: page.getByRole('switch'), words: 'Notificaciones' },
      { field: page.getByRole('checkbox'), words: 'Acepto las condiciones' },
    ]
    for (const { field, words } of toggles) {
      // Whatever the starting state, these two calls end with the control on. The click must then
      // turn it off, and the press on its words on again.
      await field.uncheck()
      await field.check()
      await field.click()
      await expect(field).not.toBeChecked()
      await page.getByText(words).click()
      await expect(field).toBeChecked()
    }

    await page.getByRole('radio', { name: 'Monedas' }).check()
    await page.getByText('Fuegos', { exact: true }).click()
    await expect(page.getByRole('radio', { name: 'Fuegos' })).toBeChecked()

    for (const picker of [page.getByLabel('Sube una foto'), page.getByText('Sube una foto')]) {
      const chooser = page.waitForEvent('filechooser')
      await picker.click()
      await chooser
    }
  })
}
