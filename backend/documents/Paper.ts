import type { jsPDF } from 'jspdf'
import { pageSizeOf } from '@/documents/pageLayout'

/** The three fonts that every PDF reader has, with fonts of the same widths for the screen. */
const SCREEN_FONTS = {
  helvetica: 'Arial, Helvetica, sans-serif',
  times: 'Times New Roman, Times, serif',
  courier: 'Courier New, Courier, monospace',
}
type Font = keyof typeof SCREEN_FONTS

export interface Ink {
  size: number
  colour?: string
  isBold?: boolean
  align?: 'left' | 'center' | 'right'
}

type Area = { x: number; y: number; width: number; height: number }
type Mark =
  | ({ text: string; x: number; y: number } & Required<Ink>)
  | (Area & { fill: string })
  | (Area & { photo: string })

/** All lengths are in points. */
interface Setup {
  format: string | undefined
  /** Any font's name; the nearest of the three is used. */
  font: string | undefined
  margins: { top: number; right: number; bottom: number; left: number }
}

const LINE_HEIGHT = 1.4
const ANCHORS = { left: 'start', center: 'middle', right: 'end' }
const escaped = (text: string) => text.replaceAll(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
const fontOf = (name = ''): Font =>
  /courier/i.test(name) ? 'courier' : /times/i.test(name) ? 'times' : 'helvetica'

/** Pages that are drawn once and given as PDF or as pictures, so that both look the same. */
export class Paper {
  readonly width: number
  readonly left: number
  readonly right: number
  /** The height at which the next line begins. */
  y: number
  private readonly height: number
  private readonly font: Font
  private readonly pages: Mark[][] = [[]]

  /** Loads the PDF library only with the first page, as most runs of the back end print nothing. */
  static async open(setup: Setup): Promise<Paper> {
    const { jsPDF: Writer } = await import('jspdf')
    const { width, height } = pageSizeOf(setup.format)
    return new Paper(setup, new Writer({ unit: 'pt', format: [width, height] }))
  }

  private constructor(
    private readonly setup: Setup,
    private readonly pdf: jsPDF,
  ) {
    const { width, height } = pageSizeOf(setup.format)
    this.width = width
    this.height = height
    this.font = fontOf(setup.font)
    this.left = setup.margins.left
    this.right = Math.max(width - setup.margins.right, this.left + 100)
    this.y = setup.margins.top
  }

  /** Begins a new page if this height doesn't fit on the present one. */
  makeRoom(height: number): void {
    if (this.y + height <= this.height - this.setup.margins.bottom) return
    this.pages.push([])
    this.y = this.setup.margins.top
  }

  /** Writes a paragraph between two edges, over several pages if needed. */
  write(text: string | undefined, ink: Ink, left = this.left, right = this.right): void {
    if (!text?.trim()) return
    const { size, colour = '#222222', isBold = false, align = 'left' } = ink
    const x = { left, center: (left + right) / 2, right }[align]
    // The built-in fonts have only Western letters. Any other sign is left out, as it would garble
    // the line.
    const known = text.replaceAll(/[^\n -~\u00A0-\u00FF–—‘’“”•…€]/gu, '')
    for (const line of this.pen(size, isBold).splitTextToSize(known, right - left) as string[]) {
      this.makeRoom(size * LINE_HEIGHT)
      this.add({ text: line, x, y: this.y + size, size, colour, isBold, align })
      this.y += size * LINE_HEIGHT
    }
  }

  /** Writes a short text to the right of the next line. */
  writeBeside(text: string | undefined, ink: Ink, width: number): void {
    this.makeRoom(ink.size * LINE_HEIGHT * 2)
    const { y } = this
    this.write(text, { ...ink, align: 'right' }, this.right - width)
    this.y = y
  }

  paint(area: Area, fill: string): void {
    this.add({ ...area, fill })
  }

  /** Paints an area behind everything on the page. */
  paintBehind(area: Area, fill: string): void {
    this.pages.at(-1)!.unshift({ ...area, fill })
  }

  /** Places a picture, cropped to the area. Only JPEG and PNG in a data URL are accepted. */
  place(photo: string, area: Area): void {
    if (/^data:image\/(jpeg|png);base64,[\w+/=]+$/.test(photo)) this.add({ ...area, photo })
  }

  /** Each page as an SVG picture. */
  toSvgs(): string[] {
    const frame = `viewBox="0 0 ${this.width} ${this.height}" font-family="${SCREEN_FONTS[this.font]}"`
    return this.pages.map(
      (marks) =>
        `<svg xmlns="http://www.w3.org/2000/svg" ${frame}><rect width="100%" height="100%" fill="#fff"/>${marks.map(toSvg).join('')}</svg>`,
    )
  }

  toHtml(): string {
    const style = 'body{margin:0}svg{display:block}svg+svg{border-top:16px solid #cfd6e0}'
    return `<!doctype html><html lang="es"><head><style>${style}</style></head><body>${this.toSvgs().join('')}</body></html>`
  }

  toPdf(): Buffer {
    for (const [number, marks] of this.pages.entries()) {
      if (number > 0) this.pdf.addPage()
      for (const mark of marks) this.print(mark)
    }
    return Buffer.from(this.pdf.output('arraybuffer'))
  }

  private add(mark: Mark): void {
    this.pages.at(-1)!.push(mark)
  }

  private pen(size: number, isBold: boolean): jsPDF {
    return this.pdf.setFont(this.font, isBold ? 'bold' : 'normal').setFontSize(size)
  }

  private print(mark: Mark): void {
    const { pdf } = this
    const { x, y } = mark
    if ('text' in mark) {
      const { text, size, isBold, colour, align } = mark
      this.pen(size, isBold).setTextColor(colour).text(text, x, y, { align })
    } else if ('fill' in mark) {
      pdf.setFillColor(mark.fill).rect(x, y, mark.width, mark.height, 'F')
    } else {
      const photo = pdf.getImageProperties(mark.photo)
      const scale = Math.max(mark.width / photo.width, mark.height / photo.height)
      const [width, height] = [photo.width * scale, photo.height * scale]
      pdf.saveGraphicsState().rect(x, y, mark.width, mark.height, null).clip().discardPath()
      pdf.addImage(
        mark.photo,
        x - (width - mark.width) / 2,
        y - (height - mark.height) / 2,
        width,
        height,
      )
      pdf.restoreGraphicsState()
    }
  }
}

function toSvg(mark: Mark): string {
  const place = `x="${mark.x.toFixed(1)}" y="${mark.y.toFixed(1)}"`
  if ('text' in mark) {
    const { text, size, colour, isBold, align } = mark
    return `<text ${place} font-size="${size}" fill="${escaped(colour)}" font-weight="${isBold ? 700 : 400}" text-anchor="${ANCHORS[align]}">${escaped(text)}</text>`
  }
  const area = `${place} width="${mark.width}" height="${mark.height}"`
  return 'fill' in mark
    ? `<rect ${area} fill="${escaped(mark.fill)}"/>`
    : `<image ${area} preserveAspectRatio="xMidYMid slice" href="${mark.photo}"/>`
}
