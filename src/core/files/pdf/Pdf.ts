import { jsPDF, type jsPDFOptions } from 'jspdf'
import { autoTable, type UserOptions } from 'jspdf-autotable'
import { downloadFile } from '@/core/net/downloadFile'
// The built-in fonts lack signs such as "→", and one of those garbles its whole line. These two
// have figures of one width and the narrow space of "8:05 p. m."; emoji are left out of a text.
import bold from './figtree-bold.ttf?inline'
import regular from './figtree-regular.ttf?inline'

const FONT = 'Figtree'

export interface TextStyle {
  /** In points. */
  size?: number
  isBold?: boolean
  colour?: [red: number, green: number, blue: number]
  /** Which point of the text lies at x. */
  align?: 'left' | 'center' | 'right'
}

export interface Pdf extends Omit<jsPDF, 'save'> {
  save(fileName: string): void
  /** A text in a style of its own: nothing is left over from the one before. */
  put(text: string, x: number, y: number, style?: TextStyle): void
  /** Draws a table, over as many pages as it needs, and gives the y at which it ends. */
  putTable(table: UserOptions): number
  /** For what every page gets once their number is known, such as a footer. */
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
