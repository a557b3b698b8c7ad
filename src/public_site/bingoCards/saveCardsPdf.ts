/*
 * Draws a batch of bingo cards into a Letter PDF and saves it. saveCardsPdf gets the cards from
 * makeBatch, stores them under STORAGE_KEY, then works out each card's page and corner. drawCard
 * draws the frame and head there and leaves the numbers to drawGrid. All drawing calls share the
 * PDF's current page, line width and fill colour, so their order matters.
 */
import { createPdf, type Pdf } from '@/core/files/pdf'
import { writeStored } from '@/core/storage'
import { makeBatch, type PrintableBingoCard } from './cards'

const STORAGE_KEY = 'bingoPrintCards'

/** All lengths are points, on Letter paper. A sheet has two columns and three rows of cards. */
const PER_SHEET = 6
const FIRST_CARD = { x: 30, y: 60 }
const CARD_STEP = { x: 286, y: 244 }
/**
 * Three rows end at 60 + 2 * 244 + 220 = 768 of the page's 792 points, and two columns at 30 + 286
 * + 266 = 582 of 612.
 */
const CARD = { width: 266, height: 220, margin: 10 }
const HEAD_HEIGHT = 23
/**
 * The width is (266 - 20) / 5 = 49.2. The head's 23 plus six rows of 29.5, one of letters and five
 * of numbers, make 200, exactly the card's height without its margins.
 */
const CELL = { width: (CARD.width - 2 * CARD.margin) / 5, height: 29.5 }

function drawGrid(pdf: Pdf, { grid }: PrintableBingoCard, left: number, top: number): void {
  const drawCell = (text: string, column: number, row: number, size: number, grey?: string) => {
    const [x, y] = [left + column * CELL.width, top + row * CELL.height]
    if (grey) pdf.setFillColor(grey)
    pdf.rect(x, y, CELL.width, CELL.height, grey ? 'FD' : 'S')
    // Text is placed by its baseline, so it moves down by about half a capital's height to look
    // centred.
    const baseline = y + CELL.height / 2 + size * 0.35
    pdf.put(text, x + CELL.width / 2, baseline, { size, isBold: true, align: 'center' })
  }
  pdf.setLineWidth(1)
  'BINGO'.split('').forEach((letter, column) => drawCell(letter, column, 0, 14, '#F0F0F0'))
  grid.forEach((cells, row) =>
    cells.forEach(({ value, free }, column) =>
      drawCell(String(value), column, row + 1, free ? 8 : 13, free ? '#E0E0E0' : undefined),
    ),
  )
  pdf.setLineWidth(1.5).line(left, top + CELL.height, left + 5 * CELL.width, top + CELL.height)
}

function drawCard(pdf: Pdf, card: PrintableBingoCard, x: number, y: number): void {
  const [left, right, top] = [x + CARD.margin, x + CARD.width - CARD.margin, y + CARD.margin]
  pdf.setLineWidth(2).roundedRect(x + 1, y + 1, CARD.width - 2, CARD.height - 2, 8, 8)
  pdf.put('BINGO 75', left, top + 12, { size: 14, isBold: true })
  pdf.put(`N.º ${card.index}`, right, top + 12, { size: 14, isBold: true, align: 'right' })
  pdf.setLineWidth(1.5).line(left, top + 18, right, top + 18)
  drawGrid(pdf, card, left, top + HEAD_HEIGHT)
}

/**
 * Makes this many different cards and downloads them. They are drawn as text and lines, which print
 * sharply.
 */
export async function saveCardsPdf(count: number): Promise<void> {
  const cards = makeBatch(count)
  writeStored(STORAGE_KEY, JSON.stringify({ createdAt: Date.now(), mode: 75, count, cards }))
  const pdf = await createPdf({ orientation: 'portrait', unit: 'pt', format: 'letter' })
  cards.forEach((card, position) => {
    // The eighth card has position 7, which is place 1 on the second page: right column, top row.
    const place = position % PER_SHEET
    if (place === 0 && position > 0) pdf.addPage()
    const x = FIRST_CARD.x + (place % 2) * CARD_STEP.x
    drawCard(pdf, card, x, FIRST_CARD.y + Math.floor(place / 2) * CARD_STEP.y)
  })
  pdf.save(count === 1 ? 'carton-bingo-75.pdf' : `cartones-bingo-75-${count}.pdf`)
  writeStored(STORAGE_KEY, null)
}
