import type { Page } from '@playwright/test'
import { PASSWORD } from '../backend/server/people.ts'
import { expect } from './app.ts'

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
