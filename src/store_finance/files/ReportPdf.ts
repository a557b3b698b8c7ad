/*
 * Lays out a store's report on a PDF, from top to bottom. `begin` draws the band and hands over
 * the instance, then each table goes through `section`, which moves the shared `y` down or starts
 * a new page. `save` comes last, because it writes the footers on the pages that exist by then.
 */
import type { UserOptions } from 'jspdf-autotable'
import { clockNote } from '@/core/dates/venezuela'
import { createPdf, type Pdf } from '@/core/files/pdf'
import type { Store } from '@/store/records'
import { momentCell } from './cells'

type Colour = [number, number, number]
const GREEN: Colour = [16, 185, 129]
const WHITE: Colour = [255, 255, 255]
const INK: Colour = [40, 40, 40]
const FAINT: Colour = [150, 150, 150]
const DARK: Colour = [31, 41, 55]
const RED: Colour = [239, 68, 68]

const LEFT = 15
/** Rows end above the footer. */
const BOTTOM = 18

export const RIGHT = { halign: 'right' } as const
export const AMOUNT = { ...RIGHT, fontStyle: 'bold' } as const

export interface ReportTable extends Pick<UserOptions, 'body' | 'columnStyles'> {
  head: string[]
  /** In points. */
  size?: number
  margin?: number
  /** The lowest place on a page, as a y, at which the table may begin; below it, a new page begins. */
  lowestStart?: number
}

/** A store's report: a green band, tables with headings one below the other, and page numbers. */
export class ReportPdf {
  /**
   * Where the next heading goes. It starts below the band, which is 40 high, and `section` moves
   * it after each table.
   */
  private y = 50
  private readonly pdf: Pdf
  private readonly store: Store

  /**
   * Private because creating the PDF is asynchronous and the band must be drawn first; `begin`
   * does both.
   */
  private constructor(pdf: Pdf, store: Store) {
    this.pdf = pdf
    this.store = store
  }

  static async begin(store: Store, title: string, lines: string[] = []): Promise<ReportPdf> {
    const pdf = await createPdf()
    pdf.setFillColor(...GREEN).rect(0, 0, pdf.internal.pageSize.getWidth(), 40, 'F')
    pdf.put(title, LEFT, 20, { size: 22, isBold: true, colour: WHITE })
    const name = (store.name || 'TarvoQOR Store').toUpperCase()
    // The store's name is row 0 at y 28 and each further row is 5 lower, so with one extra line
    // the date stands at 38.
    for (const [row, line] of [
      name,
      ...lines,
      `Generado el: ${momentCell(new Date())}${clockNote()}`,
    ].entries()) {
      pdf.put(line, LEFT, 28 + 5 * row, { colour: WHITE })
    }
    return new ReportPdf(pdf, store)
  }

  figures(heading: string, table: ReportTable): void {
    const headStyles = { fillColor: WHITE, textColor: GREEN }
    // The size comes before the spread, so a table's own size replaces the 10.
    this.section(heading, 8, { size: 10, ...table }, { theme: 'striped', headStyles })
  }

  table(heading: string, table: ReportTable, fillColor = DARK): void {
    this.section(heading, 5, table, { theme: 'grid', headStyles: { fillColor, textColor: WHITE } })
  }

  cancellations(table: ReportTable): void {
    // Without rows the heading is left out too, unlike the sales table, whose caller passes a
    // placeholder row.
    if (table.body?.length) this.table('DETALLE DE ANULACIONES / DEVOLUCIONES', table, RED)
  }

  save(fileName: string): void {
    const { pdf, store } = this
    // Written at the end because the total number of pages is not known while tables are still
    // being added.
    pdf.onEveryPage((page, pages) => {
      const text = `TarvoQOR Audit System - Página ${page} de ${pages} - ${store.name || 'Store'}`
      const middle = pdf.internal.pageSize.getWidth() / 2
      pdf.put(text, middle, 285, { size: 8, colour: FAINT, align: 'center' })
    })
    pdf.save(fileName)
  }

  private section(heading: string, gap: number, table: ReportTable, look: UserOptions): void {
    const { head, size = 8, margin = LEFT, lowestStart = 240, ...cells } = table
    // At the default limit, a section due at 250 moves to y 20 of a new page, while one at exactly
    // 240 stays. This keeps a heading from standing at the foot of a page without its table.
    if (this.y > lowestStart) {
      this.pdf.addPage()
      this.y = 20
    }
    this.pdf.put(heading, LEFT, this.y, { size: 12, isBold: true, colour: INK })
    // Each title takes the alignment of its column, so that the title of an amount stands to the
    // right above its figures. Rows are not split between pages if they fit on one.
    const end = this.pdf.putTable({
      ...cells,
      ...look,
      head: [
        head.map((content, at) => ({
          content,
          styles: { halign: cells.columnStyles?.[at]?.halign ?? 'left' },
        })),
      ],
      startY: this.y + gap,
      styles: { fontSize: size },
      margin: { left: margin, right: margin, bottom: BOTTOM },
      rowPageBreak: 'avoid',
    })
    // Leaves 15 before the next heading: a table that ends at 120 puts it at 135.
    this.y = end + 15
  }
}

/** The single row of a sales table without any sales. */
export const noSalesRow = (columns: number) =>
  Array.from({ length: columns }, (_, at) => (at === 2 ? 'No hay ventas registradas' : '-'))
