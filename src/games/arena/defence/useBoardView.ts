/*
 * Turns gestures on the canvas into the `offset` and `zoom` of the running game. Both are changed
 * on the engine itself, so no gesture causes a render here.
 */
import type { RefObject } from 'react'
import { keepInSight, zoomAbout } from '../play/points'
import { useGestures } from '../play/useGestures'
import { DEFENDER_BOARD_HEIGHT, DEFENDER_BOARD_WIDTH } from './board'
import type { DefenderEngine } from './DefenderEngine'

const [LEAST_ZOOM, MOST_ZOOM] = [0.4, 4]

/** Drags and zooms the board, which can't be moved out of sight. */
export function useBoardView(
  canvasRef: RefObject<HTMLCanvasElement | null>,
  gameRef: RefObject<DefenderEngine | null>,
): void {
  const moveTo = (x: number, y: number) => {
    const { zoom } = gameRef.current!
    gameRef.current!.offset = {
      x: keepInSight(x, DEFENDER_BOARD_WIDTH * zoom, DEFENDER_BOARD_WIDTH),
      y: keepInSight(y, DEFENDER_BOARD_HEIGHT * zoom, DEFENDER_BOARD_HEIGHT),
    }
  }
  const zoomBy = (factor: number, at: { x: number; y: number }) => {
    const game = gameRef.current!
    // Zooming about a point also shifts the offset, so the new offset goes through `moveTo` to be
    // limited for the new zoom.
    zoomAbout(game, factor, at, LEAST_ZOOM, MOST_ZOOM)
    moveTo(game.offset.x, game.offset.y)
  }
  useGestures(canvasRef, {
    onPan: (dx, dy) => {
      const { offset } = gameRef.current!
      // Canvas pixels for each CSS pixel: 800 shown at a width of 400 gives 2, and a drag of 10
      // moves the board by 20.
      const scale = canvasRef.current!.width / canvasRef.current!.clientWidth
      moveTo(offset.x + dx * scale, offset.y + dy * scale)
    },
    onPinch: (before, now, at) => zoomBy(now / before, at),
    onWheel: (turn, at) => zoomBy(turn > 0 ? 0.9 : 1.1, at),
  })
}
