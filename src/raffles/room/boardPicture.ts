/*
 * Draws the raffle's board on a canvas and saves it as a JPEG. saveBoardPicture awaits drawBoard,
 * which loads the prize photo, asks layoutOf for the sizes and paints the head, the foot and then
 * the cells. The finished data URL goes to the download and, on phones, also into a new page.
 * Nothing is added to the current page's layout.
 */
import { backendNow } from '@/core/dates/backendClock'
import { momentInVenezuela } from '@/core/dates/venezuela'
import { downloadFile } from '@/core/net/downloadFile'
import { lookOf, type NumberLook } from '../board/numberStates'
import { prizeImageOf } from '../cards/pictures'
import { RAFFLE_MODE_NAMES } from '../constants'
import { boardFileName, countsLine, drawModeLabel, roomLinkOf } from './texts'
import type { Room } from './useRaffleRoom'

/** Beyond this size a phone's browser gives an empty picture. */
const LONGEST_SIDE_PX = 4000
const PAPER = '#020617'
const [INK, SOFT] = ['#eef3fb', '#9fb0cc']
/**
 * Sizes here and in the next line are units before scaling. Cells keep theirs, while margin, head,
 * foot and thumbnail are also multiplied by the zoom.
 */
const CELL = { width: 64, height: 44, gap: 6 }
const [MARGIN, HEAD, FOOT, THUMBNAIL] = [24, 132, 56, 96]
const FEWEST_COLUMNS = 10

/**
 * The Record type demands a colour pair for each look, so a new look won't compile until it has
 * one here.
 */
const COLOURS: Record<NumberLook, [fill: string, text: string]> = {
  free: ['#26314a', INK],
  selected: ['#26314a', INK],
  sold: ['#0d1424', '#5b6b88'],
  reserved: ['#33290f', '#b39a5c'],
  held: ['#f2c94c', '#2a1d00'],
  bought: ['#1a7cc0', '#ffffff'],
}

/** The board is about as wide as high, in columns of whole tens. Head and foot grow with it. */
function layoutOf(total: number) {
  const [stepX, stepY] = [CELL.width + CELL.gap, CELL.height + CELL.gap]
  // Solves columns * stepX = rows * stepY for the total, then rounds to tens. For 1000 numbers the
  // root is about 26.7, which gives 30 columns and 34 rows; for 100 it is about 8.5, which gives
  // 10 columns and a zoom of 1.
  const squareColumns = Math.sqrt((total * stepY) / stepX)
  const columns = Math.max(FEWEST_COLUMNS, Math.round(squareColumns / 10) * 10)
  const zoom = Math.sqrt(columns / FEWEST_COLUMNS)
  const width = columns * stepX - CELL.gap + 2 * MARGIN * zoom
  const height = Math.ceil(total / columns) * stepY + (HEAD + FOOT) * zoom
  // The second term keeps the longer side within the limit. With 1000 numbers the width is about
  // 2177, so a sharp screen gets a scale of about 1.84 instead of 2.
  const scale = Math.min(devicePixelRatio > 1 ? 2 : 1.5, LONGEST_SIDE_PX / Math.max(width, height))
  return { columns, stepX, stepY, zoom, width, height, scale }
}

/** Null when the picture's site doesn't allow its use. */
async function loadPicture(source: string | undefined | false) {
  // Accepts false so that the caller can pass its "prize mode and image" test directly.
  if (!source) return null
  // crossOrigin has to be set before src, which starts the loading. A foreign picture loaded
  // without it would taint the canvas, and toDataURL would then throw.
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous', src: source })
  return image.decode().then(
    () => image,
    () => null,
  )
}

async function drawBoard(room: Room): Promise<string> {
  const { raffle, total, taken } = room
  const photo = await loadPicture(raffle.mode === 'prize' && prizeImageOf(raffle))
  const { columns, stepX, stepY, zoom, width, height, scale } = layoutOf(total)
  const canvas = document.createElement('canvas')
  canvas.width = Math.floor(width * scale)
  canvas.height = Math.floor(height * scale)
  const pen = canvas.getContext('2d')!
  // Sets the pen and returns it for chaining. The settings stay until the next dip, which is why
  // the victory mode below is written without one.
  const dip = (colour: string, font: string, align: CanvasTextAlign = 'left') =>
    Object.assign(pen, { fillStyle: colour, font: `${font} Figtree, sans-serif`, textAlign: align })
  // Painted before any transform is set, so it covers the whole canvas in plain pixels. JPEG has
  // no transparency to fall back on.
  pen.fillStyle = PAPER
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.textBaseline = 'middle'

  pen.setTransform(scale * zoom, 0, 0, scale * zoom, 0, 0)
  // Dividing by the zoom brings the edges into the units of the transform just set. For 100
  // numbers right is 742 - 24 = 718, and the text may be 718 - 48 - 96 = 574 wide, which ends it
  // one margin before the thumbnail.
  const [right, foot] = [width / zoom - MARGIN, height / zoom - FOOT / 2]
  const textWidth = right - 2 * MARGIN - THUMBNAIL
  dip(INK, '800 28px').fillText(raffle.name, MARGIN, 44, textWidth)
  // The picture says when it was made: in a chat it stands beside those of other days.
  const facts = [
    `Código: ${raffle.code}`,
    `Modo: ${RAFFLE_MODE_NAMES[raffle.mode]}`,
    momentInVenezuela(backendNow()),
  ]
  dip(SOFT, '500 16px').fillText(facts.join('   '), MARGIN, 78, textWidth)
  pen.fillText(`Modo de victoria: ${drawModeLabel(raffle)}`, MARGIN, 102, textWidth)
  dip(SOFT, '500 14px').fillText(countsLine(room), MARGIN, foot)
  dip(SOFT, '500 14px', 'right').fillText(roomLinkOf(raffle.code), right, foot, right / 2 - MARGIN)
  if (photo) {
    // Brings the longer side to the thumbnail's size and keeps the proportions: 192 by 96 becomes
    // 96 by 48, set against the right margin.
    const fit = THUMBNAIL / Math.max(photo.width, photo.height)
    pen.drawImage(photo, right - photo.width * fit, MARGIN, photo.width * fit, photo.height * fit)
  }

  // Moves the origin to the board's top left corner and drops the zoom, so cells can be placed
  // from 0,0 in their own units.
  pen.setTransform(scale, 0, 0, scale, MARGIN * zoom * scale, HEAD * zoom * scale)
  dip(INK, '700 20px', 'center')
  // The host's picture marks no numbers as the host's own: it is meant for buyers.
  const mine = new Set(room.isHost ? [] : room.userNumbers)
  for (let idx = 1; idx <= total; idx++) {
    // Numbers start at 1 but places at 0. In 10 columns number 23 falls in column 2 of row 2, at x
    // 140 and y 100.
    const [x, y] = [((idx - 1) % columns) * stepX, Math.floor((idx - 1) / columns) * stepY]
    const [fill, text] = COLOURS[lookOf(taken.get(idx), mine.has(idx), false)]
    pen.fillStyle = fill
    pen.fillRect(x, y, CELL.width, CELL.height)
    pen.fillStyle = text
    pen.fillText(String(idx), x + CELL.width / 2, y + CELL.height / 2)
  }

  const picture = canvas.toDataURL('image/jpeg', 0.9)
  // A canvas that the browser can't handle gives a bare "data:," instead of throwing, so the
  // prefix is checked before anything is saved.
  if (!picture.startsWith('data:image/jpeg')) throw new Error('The board came out empty')
  return picture
}

/**
 * A phone may drop the download, so the picture also opens in a page where it can be saved by hand.
 */
function showInWindow(picture: string, title: string): void {
  const page = window.open('', '_blank')?.document
  // window.open gives null when the browser blocks the new page. The download has been started by
  // then.
  if (!page) return
  page.documentElement.lang = 'es'
  page.title = title
  page.body.style.cssText = `margin:0;background:${PAPER};display:grid;place-items:center`
  const image = Object.assign(page.createElement('img'), { src: picture, alt: 'Tablero de rifa' })
  image.style.maxWidth = '100%'
  page.body.append(image)
}

/**
 * A failure while drawing reaches the caller, as drawBoard runs outside the try. Only trouble with
 * the extra page is swallowed.
 */
export async function saveBoardPicture(room: Room): Promise<void> {
  const picture = await drawBoard(room)
  const fileName = boardFileName(room.raffle.name)
  downloadFile(picture, fileName)
  try {
    if (/android|iphone|ipad|ipod/i.test(navigator.userAgent)) showInWindow(picture, fileName)
  } catch {
    // The download has already begun.
  }
}
