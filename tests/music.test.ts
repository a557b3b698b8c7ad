/*
 * These tests cover a dialog that joins a music player with a currency calculator, opened from a
 * badge on several pages. They read the state of the sound from an audio element the app puts on
 * window, and compare it with the headings and buttons on screen. Each test starts signed in as
 * the same user, opens the dialog, and then changes one circumstance: another page, a reload,
 * local files, a browser that refuses sound, or a failing play list.
 */
import { copyFile, mkdir, readdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { expect, signInAs, test } from './app.ts'

const badge = (page: Page) => page.getByTitle('Tasa BCV / Reproductor')
const panels = (page: Page) => page.getByRole('dialog', { name: 'Tasa BCV / Reproductor' })
/**
 * Without an audio element all four values are undefined, which toEqual treats as equal to an
 * empty object. That is how a test recognises that the player is gone.
 */
const soundOf = (page: Page) =>
  page.evaluate(() => {
    const { paused, muted, currentTime, volume } = window.__tq_music_audio__ ?? {}
    return { paused, muted, currentTime, volume }
  })

test.beforeEach(async ({ page }) => {
  await signInAs(page, 'maria')
})

test('the music plays on from page to page, and continues at the same place', async ({ page }) => {
  await page.goto('/profile')
  await badge(page).click()
  await expect(page.getByRole('heading', { name: 'Amanecer en la sierra' })).toBeVisible()
  await expect(page.getByRole('button', { name: 'Pausar' })).toBeVisible()
  const before = await soundOf(page)

  await page.getByRole('link', { name: 'Juegos' }).click()
  await expect(page).toHaveURL('/games')
  // Playback moves on by itself, so the time is polled until it has passed the value read before
  // the page changed.
  await expect
    .poll(async () => (await soundOf(page)).currentTime)
    .toBeGreaterThan(before.currentTime!)

  await page.getByRole('slider', { name: 'Volumen' }).fill('0.3')
  await page.getByRole('button', { name: 'Siguiente' }).click()
  await expect(page.getByRole('heading', { name: 'Brisa del muelle' })).toBeVisible()
  await page.getByRole('slider', { name: 'Posición' }).fill('500')
  await page.getByRole('button', { name: 'Pausar' }).click()

  await page.keyboard.press('Escape')
  await expect(panels(page)).toBeHidden()
  // Closing the dialog removes the sound altogether; it isn't just paused.
  expect(await soundOf(page)).toEqual({})

  await badge(page).click()
  await expect(page.getByRole('heading', { name: 'Brisa del muelle' })).toBeVisible()
  // A track begun anew would start at 0, so a time above 5 shows that the place was kept. The
  // player also starts again on opening, although it was paused before it closed, and keeps its
  // volume.
  await expect.poll(async () => (await soundOf(page)).currentTime).toBeGreaterThan(5)
  expect(await soundOf(page)).toMatchObject({ paused: false, muted: false, volume: 0.3 })

  // The last track is followed by the first one.
  await page.getByRole('slider', { name: 'Posición' }).fill('990')
  await expect(page.getByRole('heading', { name: 'Amanecer en la sierra' })).toBeVisible()
})

test('the songs of a folder play until a reload', async ({ page }, info) => {
  const folder = info.outputPath('Mis canciones')
  await mkdir(folder, { recursive: true })
  // Any of the backend's tracks will do as real audio. The copy's file name, without its
  // extension, is what the player must show as the title.
  const [song] = await readdir('backend/music')
  await copyFile(join('backend/music', song!), join(folder, 'Caballo viejo.mp3'))
  // A folder of songs often holds a cover picture too; the list must leave it out and count 1.
  await writeFile(join(folder, 'portada.jpg'), '')

  await page.goto('/games')
  await badge(page).click()
  await page.getByTitle('Seleccionar fuente de música').click()
  const picker = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Tu música' }).click()
  await (await picker).setFiles(folder)
  await expect(page.getByRole('heading', { name: 'Caballo viejo' })).toBeVisible()
  await expect(page.getByRole('list', { name: 'Canciones' }).getByRole('listitem')).toHaveCount(1)
  await expect(page.getByRole('button', { name: 'Pausar' })).toBeVisible()

  // The page can't reach the chosen files after a reload. The preference is remembered and
  // mentioned, but the usual play list plays instead.
  await page.reload()
  await badge(page).click()
  await expect(page.getByText(/Tu preferencia es Tu música/)).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Amanecer en la sierra' })).toBeVisible()
})

test('a browser that blocks sound gets one silent start, then a button', async ({ page }) => {
  await page.addInitScript(() => {
    // The real method is kept so that permitted starts still play. The script runs on each load,
    // so the block is back after the reload below.
    const play: () => Promise<void> = Reflect.get(HTMLMediaElement.prototype, 'play')
    HTMLMediaElement.prototype.play = function () {
      const isAllowed = this.muted || Object.hasOwn(window, 'allowsSound')
      return isAllowed ? play.call(this) : Promise.reject(new DOMException('', 'NotAllowedError'))
    }
  })
  await page.goto('/games')
  await badge(page).click()
  await expect(page.getByText('Reproduciendo en silencio por política')).toBeVisible()
  expect(await soundOf(page)).toMatchObject({ paused: false, muted: true })
  // The element is already running, so sound can be turned on without another start that would be
  // refused.
  await page.getByRole('button', { name: 'Activar sonido' }).click()
  await expect(page.getByText('Reproduciendo en silencio por política')).toBeHidden()
  expect(await soundOf(page)).toMatchObject({ paused: false, muted: false })

  // The silent start isn't repeated after a reload: the player now waits behind a button.
  await page.reload()
  await badge(page).click()
  const start = page.getByRole('button', { name: 'Activar reproducción' })
  await expect(start).toBeVisible()
  // The replacement for play can't notice a click as a browser would, so the permission is given
  // by hand just before it.
  await page.evaluate(() => Object.assign(window, { allowsSound: true }))
  await start.click()
  await expect(start).toBeHidden()
  await expect(page.getByRole('button', { name: 'Pausar' })).toBeVisible()
})

test('without a play list the player says so and tries again', async ({ page, backend }) => {
  backend.failNext({ call: 'GET /api/music/playlist', status: 500 })
  await page.goto('/games')
  await badge(page).click()
  await expect(page.getByText('Error cargando playlist')).toBeVisible()
  await page.getByRole('button', { name: 'Reintentar' }).click()
  await expect(page.getByRole('heading', { name: 'Amanecer en la sierra' })).toBeVisible()
  await expect(page.getByText('Error cargando playlist')).toBeHidden()
})

test('the calculator keeps its amount while closed and leads to the wallet', async ({ page }) => {
  await page.goto('/games?open=bcv_calculator')
  const amount = page.getByLabel('Monto base (ej. USD)')
  await amount.fill('10,50')
  // Comma is the decimal sign and point separates thousands: 10,50 at a rate of 245,10 gives
  // 2.573,55.
  await expect(page.getByText('2.573,55 Bs')).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Reproductor' })).toBeHidden()

  await page.mouse.click(5, 400)
  await expect(panels(page)).toBeHidden()
  await badge(page).click()
  await expect(amount).toHaveValue('10,50')
  await page.getByText('Dividir').click()
  // Dividing starts from Bs and not USD, so the amount typed for the other direction must not be
  // carried over.
  await expect(page.getByLabel('Monto base (ej. Bs)')).toHaveValue('')

  await page.getByRole('button', { name: 'Comprar' }).click()
  await expect(panels(page)).toBeHidden()
  await expect(page.getByRole('dialog')).toBeVisible()
})
