/*
 * Checks what the gallery's file controls do with real files: photos that are picked, a PDF that
 * is saved and a dialog that is printed. The tests make their pictures in the browser, and judge
 * the results by the picture shown, by the bytes of the PDF or by its page size.
 */
import { readFile } from 'node:fs/promises'
import { expect } from './app.ts'
import { test } from './builtGallery.ts'

// One worker, so one server is enough.
test.describe.configure({ mode: 'default' })

test.beforeEach(({ page }) => page.goto('/controles?only=Files'))

test("a camera's photo is made smaller before its size is checked, and other files stay as they are", async ({
  page,
}) => {
  const noise = async (width: number, height: number) => {
    const png = await page.evaluate(
      (size) => {
        const canvas = Object.assign(document.createElement('canvas'), size)
        const pixels = new ImageData(size.width, size.height)
        // Random pixels hardly compress, so the size of the PNG stays near four bytes a pixel:
        // 1000 × 2000 gives about 8 million bytes, above the limit of 5 × 2^20, which is
        // 5,242,880.
        pixels.data.set(pixels.data.map(() => Math.random() * 256))
        canvas.getContext('2d')!.putImageData(pixels, 0, 0)
        return canvas.toDataURL()
      },
      { width, height },
    )
    return Buffer.from(png.split(',')[1]!, 'base64')
  }
  const pick = (buffer: Buffer) =>
    page.getByLabel('Foto').first().setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer })
  const taken = () =>
    page
      .locator('label img')
      .evaluate(
        ({ src, naturalWidth, naturalHeight }: HTMLImageElement) =>
          `${src.split(';')[0]} ${naturalWidth}×${naturalHeight}`,
      )

  const huge = await noise(1000, 2000)
  expect(huge.length).toBeGreaterThan(5 * 2 ** 20)
  await pick(huge)
  // The longer side goes from 2000 to 1600, a factor of 0.8, so the width goes from 1000 to 800.
  // The next picture is 2000 wide too, but small in bytes, and stays a PNG of full size.
  await expect.poll(taken).toBe('data:image/jpeg 800×1600')
  await pick(await noise(2000, 10))
  await expect.poll(taken).toBe('data:image/png 2000×10')

  // A file that can't be drawn is judged by its own size.
  await pick(Buffer.alloc(2 * 2 ** 20))
  await expect.poll(taken).toBe('data:image/png 0×0')
  await pick(Buffer.alloc(6 * 2 ** 20))
  await expect(page.getByText('El archivo excede el tamaño máximo de 5MB')).toBeVisible()
})

test('the PDF writer loads at the first press, and brings its font', async ({ page }) => {
  const save = page.getByRole('button', { name: 'Guardar PDF' }).first()
  await expect(save).toBeVisible()
  // Both waits start before the press, so neither event can slip by. Waiting for the request also
  // shows that the writer's code wasn't loaded earlier.
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.waitForRequest(/\/Pdf-/),
    save.click(),
  ])
  expect(file.suggestedFilename()).toBe('ventas.pdf')
  expect(await readFile(await file.path(), 'latin1')).toMatch(/^%PDF.*\/FontName \/Figtree/s)
})

test('a dialog prints alone, on a roll or a sheet, and the page is complete again afterwards', async ({
  page,
}) => {
  await page.evaluate(() => (window.print = () => undefined))
  await page.getByRole('button', { name: 'Imprimir un diálogo' }).first().click()
  const pagesOf = async (paper: string) => {
    await page.getByRole('button', { name: paper }).click()
    const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1')
    // There is one width for each page, in points of 1/72 inch. Letter paper is 612 points wide,
    // 612 / 72 × 25.4 = 215.9, rounded to 216. A list of one number also means a single page.
    const widths = [...pdf.matchAll(/MediaBox \[0 0 ([\d.]+)/g)]
    return widths.map(([, points]) => Math.round((Number(points) / 72) * 25.4))
  }
  expect(await pagesOf('Ticket 80mm')).toEqual([80])
  expect(await pagesOf('Carta / A4')).toEqual([216])

  await page.emulateMedia({ media: 'print' })
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(255, 255, 255)')
  await expect(page.locator('body')).toHaveText(/^\s*Panes.*1\.506,70\s*$/s, { useInnerText: true })
  await page.keyboard.press('Escape')
  await expect(page.getByRole('heading', { name: 'Gráficos y archivos' }).first()).toBeVisible()
})
