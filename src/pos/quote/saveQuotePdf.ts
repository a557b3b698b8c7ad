import { pictureOf } from '@/core/files/elementPicture'
import { createPdf } from '@/core/files/pdf'
import { isInApp } from '@/core/inApp'
import { downloadFile } from '@/core/net/downloadFile'

const MARGIN_MM = 10

/** Saves a picture of the quote as a PDF of one page. */
export async function saveQuotePdf(quote: HTMLElement, totalCents: number): Promise<void> {
  const fileName = `cotizacion${Math.max(0, totalCents)}`
  // Inside an application no PDF can be saved. Invoices open as a page in the browser instead,
  // but a quote is stored nowhere, so its picture is shown.
  if (isInApp()) return downloadFile(await pictureOf(quote, { scale: 2 }), `${fileName}.png`)
  const [picture, pdf] = await Promise.all([pictureOf(quote, { scale: 2 }), createPdf()])
  const image = pdf.getImageProperties(picture)
  const page = pdf.internal.pageSize
  const scale = Math.min(
    page.getWidth() / image.width,
    (page.getHeight() - 2 * MARGIN_MM) / image.height,
  )
  const width = image.width * scale
  pdf.addImage(
    picture,
    'PNG',
    (page.getWidth() - width) / 2,
    MARGIN_MM,
    width,
    image.height * scale,
  )
  pdf.save(`${fileName}.pdf`)
}
