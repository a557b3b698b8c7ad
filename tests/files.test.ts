import { readFile } from 'node:fs/promises'
import type { Page } from '@playwright/test'
import { expect, signInAs } from './app.ts'
import { test } from './gallery.ts'

// One development server serves them all.
test.describe.configure({ mode: 'default' })

test.beforeEach(async ({ page }) => {
  await signInAs(page, 'luis')
  await page.goto('/controles')
})

/** The development server hands out each module by its path. */
const load = <Module>(page: Page, path: string) =>
  page.evaluateHandle<Module>(`import('/src/core/${path}.ts')`)

test('files travel with the session, and a refused download says why', async ({
  page,
  backend,
}) => {
  const client = await load<typeof import('@/core/http')>(page, 'http')
  backend.failNext({ call: 'POST /api/upload', status: 200, body: { url: '/uploads/a.png' } })
  backend.failNext({ call: 'DELETE /api/account', status: 200 })
  const uploaded = await client.evaluate(async ({ http }) => {
    await http.delete('/api/account', { confirmation: 'ELIMINAR' })
    return http.upload('/api/upload', { image: new File(['x'.repeat(5000)], 'a.png') })
  })
  expect(uploaded).toEqual({ url: '/uploads/a.png' })
  const { headers } = backend.calls('POST /api/upload')[0]!
  expect(headers.authorization).toBe('Bearer token-luis')
  expect(headers['content-type']).toMatch(/^multipart\/form-data; boundary=/)
  expect(Number(headers['content-length'])).toBeGreaterThan(5000)
  expect(backend.calls('DELETE /api/account')[0]!.body).toEqual({ confirmation: 'ELIMINAR' })

  const download = (path: string) =>
    client.evaluate(
      ({ http }, from) => http.download(from, 'cierre.json').catch((failure) => failure.body.error),
      path,
    )
  expect(await download('/api/documents/files/none.pdf')).toBe('Documento no encontrado')
  const [file] = await Promise.all([page.waitForEvent('download'), download('/api/roles/me')])
  expect(file.suggestedFilename()).toBe('cierre.json')
  expect(await readFile(await file.path(), 'utf8')).toContain('"roles"')
})

test("a camera's photo is redrawn before its size counts; other files stay as they are", async ({
  page,
}) => {
  const photos = await load<typeof import('@/core/photos')>(page, 'photos')
  const read = await photos.evaluate(async ({ readPhoto }) => {
    const noise = async (width: number, height: number) => {
      const canvas = new OffscreenCanvas(width, height)
      const pixels = new ImageData(width, height)
      pixels.data.set(pixels.data.map(() => Math.random() * 256))
      canvas.getContext('2d')!.putImageData(pixels, 0, 0)
      return new File([await canvas.convertToBlob()], 'foto.png', { type: 'image/png' })
    }
    const broken = (mb: number) =>
      new File([new Uint8Array(mb * 2 ** 20)], 'a', { type: 'image/png' })
    const outcome = async (file: File, isAlwaysRedrawn = false) => {
      const { base64, error } = await readPhoto(file, { maxSide: 600, isAlwaysRedrawn })
      if (error) return error
      const result = await (await fetch(base64)).blob()
      const image = await createImageBitmap(result).catch(() => null)
      return `${result.type} ${image ? `${image.width}×${image.height}` : 'as it was'}`
    }
    return [
      await outcome(await noise(1200, 1600)),
      await outcome(await noise(700, 10)),
      await outcome(await noise(70, 10), true),
      await outcome(broken(2)),
      await outcome(broken(2), true),
      await outcome(broken(6)),
    ]
  })
  expect(read).toEqual([
    'image/jpeg 450×600',
    'image/png 700×10',
    'image/jpeg 70×10',
    'image/png as it was',
    'Error al procesar la imagen',
    'El archivo excede el tamaño máximo de 5MB',
  ])
})

test('a dialog prints alone, on a roll or a sheet, and the page is whole again afterwards', async ({
  page,
}) => {
  await page.evaluate(() => (window.print = () => undefined))
  await page.getByRole('button', { name: 'Imprimir un diálogo' }).first().click()
  const pagesOf = async (paper: string) => {
    await page.getByRole('button', { name: paper }).click()
    const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1')
    const widths = [...pdf.matchAll(/MediaBox \[0 0 ([\d.]+)/g)]
    return widths.map(([, points]) => Math.round((Number(points) / 72) * 25.4))
  }
  expect(await pagesOf('Ticket 80mm')).toEqual([80])
  expect(await pagesOf('Carta / A4')).toEqual([216])

  await page.emulateMedia({ media: 'print' })
  await expect(page.locator('body')).toHaveText(/^\s*Panes.*1\.506,70\s*$/s, { useInnerText: true })
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name: 'Gráficos y archivos' }).first()).toBeVisible()
})
