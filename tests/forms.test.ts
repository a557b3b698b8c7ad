import type { Page } from '@playwright/test'
import { expect } from './app.ts'
import { test } from './builtGallery.ts'

// One worker, so one server is enough.
test.describe.configure({ mode: 'default' })

test.beforeEach(({ page }) => page.goto('/controles?only=Forms'))
const press = (page: Page, name: string) => page.getByRole('button', { name }).click()

/** Declines every question until `agrees` is set. */
function answerQuestions(page: Page) {
  // The handler reads this object at each question, so a test can change `agrees` midway. Every
  // dialog needs an answer, or the page stays blocked.
  const person = { agrees: false, asked: 0 }
  page.on('dialog', (question) => {
    person.asked += 1
    void (person.agrees ? question.accept() : question.dismiss())
  })
  return person
}

test('errors stand at their fields, the first has the focus, and Enter sends once', async ({
  page,
}) => {
  const person = answerQuestions(page)
  await press(page, 'En un diálogo')
  const dialog = page.getByRole('dialog')
  const [name, email] = [dialog.getByLabel('Nombre'), dialog.getByLabel('Correo')]
  await email.press('Enter')
  await expect(name).toBeFocused()
  await expect(name).toHaveAccessibleDescription('Escribe el nombre')
  await name.fill('Lácteos Andinos')
  // A list of one means that the name's error has gone while the email's remains.
  await expect(dialog.getByRole('alert')).toHaveText(['Email inválido'])

  await email.fill('usado@correo.example')
  await name.press('Enter')
  // This address is well formed, so the refusal comes from saving. The focus must move from the
  // name, where Enter was pressed, to the email.
  await expect(email).toHaveAccessibleDescription('Ese correo ya está en uso')
  await expect(email).toBeFocused()
  await expect(dialog.getByText('Sin guardar')).toBeVisible()

  await email.fill('nuevo@correo.example')
  // Both submissions happen in one go, before the page can redraw, so a button disabled after the
  // first would not stop the second.
  await dialog.locator('form').evaluate((form: HTMLFormElement) => {
    form.requestSubmit()
    form.requestSubmit()
  })
  await expect(dialog).toBeHidden()
  await expect(page.getByText('Guardado: name, email')).toHaveCount(1)
  expect(person.asked).toBe(0)
})

test('a record that loads late keeps the typed text, and nothing is sent before it', async ({
  page,
}) => {
  const name = page.getByLabel('Nombre')
  await name.fill('Molinos del Norte')
  await expect(page.getByRole('button', { name: 'Guardar' })).toBeDisabled()
  await press(page, 'Llega el registro')
  await expect(page.getByLabel('Correo')).toHaveValue('ventas@molinos.example')
  await name.press('Enter')
  // Only the typed field is sent, not the email that came with the record. `exact` rules out
  // "Guardado: name, email".
  await expect(page.getByText('Guardado: name', { exact: true })).toBeVisible()
  await expect(page.getByText('Sin guardar')).toBeHidden()
  await expect(name).toHaveValue('Molinos del Norte')
})

test('closing a dialog asks only if it has changes', async ({ page }) => {
  const person = answerQuestions(page)
  await press(page, 'En un diálogo')
  const name = page.getByRole('dialog').getByLabel('Nombre')
  await name.fill('Lác')
  await page.keyboard.press('Escape')
  await expect.poll(() => person.asked).toBe(1)
  // Escape and the button must both ask, and a refusal keeps the dialog and its text.
  await press(page, 'Cerrar')
  await expect(name).toHaveValue('Lác')
  await name.fill('')
  await press(page, 'Cerrar')
  await expect(name).toBeHidden()
  expect(person.asked).toBe(2)
})

test('leaving the screen with changes asks, by a link and through the history', async ({
  page,
}) => {
  const person = answerQuestions(page)
  const link = page.getByRole('link', { name: 'Ir a otra pantalla' })
  // Leaving and coming back while nothing is typed creates the history entry that `goForward`
  // needs later. It must not ask: the count of 2 below covers just the link and the first step
  // forward.
  await link.click()
  await page.waitForURL('/login')
  await page.goBack()
  await page.getByLabel('Nombre').fill('Lác')
  await link.click()
  await page.goForward()
  await expect.poll(() => person.asked).toBe(2)
  // The second press in a row asks, too, although browsers let an untouched page refuse only once.
  await page.goForward()
  await expect.poll(() => person.asked).toBe(3)
  await expect(page).toHaveURL(/controles/)
  await expect(page.getByLabel('Nombre')).toHaveValue('Lác')
  // With consent the same link goes through, so the earlier stops were due to the answers alone.
  person.agrees = true
  await link.click()
  await expect(page).toHaveURL('/login')
})
