/*
 * Makes real documents and checks page breaks, footers and the signs of the embedded font.
 */
import { expect, test } from 'vitest'
import { createPdf } from './pdf'

test('a long table takes several pages, returns where it ends, and each page gets its footer', async () => {
  const pdf = await createPdf()
  const body = Array.from({ length: 60 }, (_, row) => [`#${row}`, 'Cachito'])
  // It starts low on an A4 page, 297 mm high, so the 60 rows run on to a third page. `end` is the
  // y on that page, not a total.
  const end = pdf.putTable({ startY: 250, head: [['Factura', 'Producto']], body })
  const footers: string[] = []
  pdf.onEveryPage((page, pages) => {
    footers.push(`${page} de ${pages} en ${pdf.getCurrentPageInfo().pageNumber}`)
  })
  expect(footers).toEqual(['1 de 3 en 1', '2 de 3 en 2', '3 de 3 en 3'])
  expect(end).toBeGreaterThan(100)
  expect(end).toBeLessThan(250)
})

test.each([false, true])('the font has the signs of our texts (bold: %s)', async (isBold) => {
  // Compressed, the file couldn't be searched for the codes below: "ñ" is "00f1" there.
  const pdf = await createPdf({ compress: false })
  const signs = '→ñÁ¿€…\u202F'
  pdf.put(`🔥${signs}`, 10, 10, { isBold })
  // The file names the character of each sign that the font has drawn.
  const file = pdf.output()
  for (const sign of signs) {
    expect(file).toContain(`><${sign.charCodeAt(0).toString(16).padStart(4, '0')}>`)
  }
})
