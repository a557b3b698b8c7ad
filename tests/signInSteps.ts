import type { Page } from '@playwright/test'
import { PASSWORD, PEOPLE, type PersonName } from '../backend/server/people.ts'
import { expect, signInAs } from './app.ts'

export async function identify(page: Page, identifier: string): Promise<void> {
  await page.getByLabel('Usuario, Email o Teléfono').fill(identifier)
  await page.getByRole('button', { name: 'Siguiente' }).click()
  await expect(page.getByRole('heading', { name: 'Verifica tu acceso' })).toBeVisible()
}

export async function signIn(page: Page, identifier: string, password = PASSWORD): Promise<void> {
  await identify(page, identifier)
  await page.getByLabel('Tu contraseña').fill(password)
  await page.getByRole('button', { name: 'Acceder' }).click()
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole('navigation', { name: 'Principal' }).getByText('Perfil').click()
  page.once('dialog', (question) => question.accept())
  await page.getByRole('button', { name: 'Cerrar Sesión' }).click()
}

/** Holds the green button for a second, which opens its menu, and chooses the change of account. */
export async function openSwitcher(page: Page): Promise<void> {
  await page.getByTitle('Botón principal QOR').click({ delay: 1200 })
  await page.getByRole('button', { name: 'Cambiar de cuenta' }).click()
}

/** Stores several accounts on this device. The first one is signed in. */
export async function shareDevice(page: Page, ...people: PersonName[]): Promise<void> {
  const saved = people.map((username) => ({
    id: PEOPLE[username].id,
    username,
    display_name: PEOPLE[username].name,
    token: `token-${username}`,
  }))
  await page.context().addInitScript((list) => {
    localStorage.tq_accounts ??= list
  }, JSON.stringify(saved))
  await signInAs(page, people[0]!)
}

export async function changeTo(page: Page, name: PersonName): Promise<void> {
  await openSwitcher(page)
  await page.getByRole('button', { name: PEOPLE[name].name }).click()
}

/** Waits until the user is stored. The page may reload in the meantime. */
export const isSignedIn = (page: Page, name: PersonName) =>
  expect
    .poll(() => page.evaluate(() => localStorage.getItem('user')).catch(() => null))
    .toContain(`"${name}@`)
