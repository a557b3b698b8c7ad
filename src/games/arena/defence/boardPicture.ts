/*
 * Paints the empty board in layers: background, glowing lane, the dotted line along it, and the
 * grid on top. It works in board pixels and sets the styles it needs on the context it is given.
 */
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH, DEFENDER_CELL_SIZE, WAYPOINTS } from './board'

type Context = CanvasRenderingContext2D

function strokeLane(context: Context, width: number, colour: string): void {
  context.lineCap = context.lineJoin = 'round'
  context.lineWidth = width
  context.strokeStyle = colour
  context.beginPath()
  // The first lineTo on an empty path only sets the starting point, so no moveTo is needed.
  for (const { x, y } of WAYPOINTS) context.lineTo(x, y)
  context.stroke()
}

function drawBackground(context: Context): void {
  const dark = context.createLinearGradient(0, 0, DEFENDER_BOARD_WIDTH, DEFENDER_BOARD_HEIGHT)
  dark.addColorStop(0, '#141b2b')
  dark.addColorStop(0.5, '#1b2436')
  dark.addColorStop(1, '#10141f')
  context.fillStyle = dark
  context.fillRect(0, 0, DEFENDER_BOARD_WIDTH, DEFENDER_BOARD_HEIGHT)
}

function drawPath(context: Context): void {
  strokeLane(context, 36, 'rgb(255 69 0 / 12%)')
  // The line that the enemies follow.
  context.setLineDash([0, 12])
  // Dashes of length 0 with round caps become dots, 2.5 pixels wide and 12 apart.
  strokeLane(context, 2.5, 'rgb(255 160 110 / 45%)')
  // The grid would be dashed too without this.
  context.setLineDash([])
}

function drawGrid(context: Context): void {
  context.lineWidth = 1
  context.strokeStyle = 'rgb(255 255 255 / 3%)'
  context.beginPath()
  // Includes the far edge: 16 lines across the width and 11 down the height.
  for (let x = 0; x <= DEFENDER_BOARD_WIDTH; x += DEFENDER_CELL_SIZE) {
    context.moveTo(x, 0)
    context.lineTo(x, DEFENDER_BOARD_HEIGHT)
  }
  for (let y = 0; y <= DEFENDER_BOARD_HEIGHT; y += DEFENDER_CELL_SIZE) {
    context.moveTo(0, y)
    context.lineTo(DEFENDER_BOARD_WIDTH, y)
  }
  // One stroke for all lines, so the translucent colour isn't doubled where they cross.
  context.stroke()
}

/**
 * `light` is how much the lane glows, from 0 to 1. `ratio` is canvas pixels for each board pixel,
 * which a blur needs.
 */
export function paintBoard(context: Context, light: number, ratio: number): void {
  drawBackground(context)
  context.shadowColor = '#ff4500'
  // From 10 to 20 board pixels; at full light and a ratio of 2 this is 40.
  context.shadowBlur = (10 + 10 * light) * ratio
  strokeLane(context, 50, `rgb(255 69 0 / ${8 + 4 * light}%)`)
  // Keeps the shadow off the dotted line and the grid.
  context.shadowBlur = 0
  drawPath(context)
  drawGrid(context)
}
