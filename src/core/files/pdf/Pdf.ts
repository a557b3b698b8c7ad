import { jsPDF, type jsPDFOptions } from 'jspdf'
import { autoTable, type UserOptions } from 'jspdf-autotable'
import { downloadFile } from '@/core/net/downloadFile'
// The built-in fonts lack signs such as "→", and one of these garbles its whole line. Emoji are
// left out of a text.
import bold from './figtree-bold.ttf?inline'
import regular from './figtree-regular.ttf?inline'

const FONT = 'Figtree'

export interface TextStyle {
  /** In points. */
  size?: number
  isBold?: boolean
  colour?: [red: number, green: number, blue: number]
  /** Which point of the text is at x. */
  align?: 'left' | 'center' | 'right'
}

export interface Pdf extends Omit<jsPDF, 'save'> {
  save(fileName: string): void
  /** Writes a text. Each one has its own style, and takes nothing over from the one before. */
  put(text: string, x: number, y: number, style?: TextStyle): void
  /** Draws a table over as many pages as it needs, and returns the y at which it ends. */
  putTable(table: UserOptions): number
  /** Draws on every page once the number of pages is known: for a footer. */
  onEveryPage(draw: (page: number, pages: number) => void): void
}

export function newPdf(options?: jsPDFOptions): Pdf {
  const pdf = new jsPDF({ compress: true, putOnlyUsedFonts: true, ...options }) as unknown as Pdf
  pdf.save = (fileName) => downloadFile(pdf.output('blob'), fileName)
  for (const [weight, dataUrl] of Object.entries({ normal: regular, bold })) {
    pdf.addFileToVFS(weight, dataUrl.slice(dataUrl.indexOf(',') + 1))
    pdf.addFont(weight, FONT, weight)
  }
  pdf.setFont(FONT, 'normal')

  pdf.put = (text, x, y, { size = 10, isBold = false, colour, align } = {}) => {
    const [red, green, blue] = colour ?? [0, 0, 0]
    pdf.setFont(FONT, isBold ? 'bold' : 'normal')
    pdf.setFontSize(size).setTextColor(red, green, blue)
    pdf.text(text, x, y, { align })
  }
  pdf.putTable = (table) => {
    autoTable(pdf, { ...table, styles: { font: FONT, ...table.styles } })
    return (pdf as Pdf & { lastAutoTable: { finalY: number } }).lastAutoTable.finalY
  }
  pdf.onEveryPage = (draw) => {
    const pages = pdf.getNumberOfPages()
    for (let page = 1; page <= pages; page++) {
      pdf.setPage(page)
      draw(page, pages)
    }
  }
  return pdf
}
