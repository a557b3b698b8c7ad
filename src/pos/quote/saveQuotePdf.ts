import { pictureOf } from '@/core/files/elementPicture'
import { createPdf } from '@/core/files/pdf'
import { isInApp } from '@/core/inApp'
import { downloadFile } from '@/core/net/downloadFile'

const MARGIN_MM = 10

/** One page with a picture of the quote. */
export async function saveQuotePdf(quote: HTMLElement, totalCents: number): Promise<void> {
  const fileName = `cotizacion${Math.max(0, totalCents)}`
  // No page in a browser could give the PDF: the quote is kept nowhere.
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
