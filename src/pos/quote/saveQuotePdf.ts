import { pictureOf } from '@/core/files/elementPicture'
import { createPdf } from '@/core/files/pdf'

const MARGIN_MM = 10

/** One page with a picture of the quote. */
export async function saveQuotePdf(quote: HTMLElement, totalCents: number): Promise<void> {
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
  pdf.save(`cotizacion${Math.max(0, totalCents)}.pdf`)
}
