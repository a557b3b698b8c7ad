import { eachFrame } from '@/core/canvas/eachFrame'
import { fitCanvas } from '@/core/canvas/fitCanvas'
import { prefersNoMotion } from '@/core/device/prefersNoMotion'
import { draw } from './draw'
import { addLayers, moveLayers } from './layers'
import { advance, clamp, makeSky, type WarpInput, wheelImpulse } from './motion'

/**
 * The moving sky of the landing and of the download page. It needs no framework and no style sheet.
 */

declare global {
  interface Window {
    /** The wheel's turns that the stars haven't used up yet. The planets read them too. */
    __tqHomeWarp?: WarpInput
  }
}

export interface SkySettings {
  /** The most seconds that one frame may count: after a pause nothing jumps. */
  longestFrame: number
  /** Whether the page scrolls. If not, the wheel moves only the sky. */
  scrolls: boolean
  /** The range in which the clouds' opacity changes. */
  nebula: [from: number, to: number]
}

export const LANDING_SKY: SkySettings = { longestFrame: 0.035, scrolls: true, nebula: [0.72, 0.95] }
export const DOWNLOAD_SKY: SkySettings = {
  longestFrame: 0.05,
  scrolls: false,
  nebula: [0.75, 0.92],
}

/**
 * Fills `host`, a fixed box over the whole window that hides its overflow, with the sky. Returns a
 * function that removes it. Children of the host with a `data-depth` lie above the sky and shift
 * with it.
 */
export function startStarField(host: HTMLElement, settings: SkySettings): () => void {
  const canvas = document.createElement('canvas')
  const context = canvas.getContext('2d')
  if (!context) return () => {}
  const { nebula, removeLayers } = addLayers(host, canvas)
  const input = (window.__tqHomeWarp ??= { impulse: 0 })
  const listeners = new AbortController()
  const passive = { signal: listeners.signal, passive: true }
  const pointer = { x: 0, y: 0 }
  let sky = makeSky(1, 1)
  let now = 0
  let isShiftDue = true

  const point = ({ clientX, clientY }: MouseEvent | Touch) => {
    pointer.x = clamp((2 * clientX) / window.innerWidth - 1, -1, 1)
    pointer.y = clamp((2 * clientY) / window.innerHeight - 1, -1, 1)
    isShiftDue = true
  }
  const turnWheel = (event: WheelEvent) => {
    if (!settings.scrolls) event.preventDefault()
    input.impulse += wheelImpulse(event.deltaY)
  }
  const step = (ms: number, time: number) => {
    if (isShiftDue) moveLayers(host, pointer, settings.scrolls ? scrolledShare() : 0)
    isShiftDue = false
    now = time
    advance(sky, input, Math.min(settings.longestFrame, ms / 1000))
    draw(context, sky, now)
  }

  const stopFitting = fitCanvas(canvas, (width, height) => {
    sky = makeSky(width, height)
    draw(context, sky, now)
  })
  let stopMoving = () => {}
  if (!prefersNoMotion()) {
    window.addEventListener('mousemove', point, passive)
    window.addEventListener('touchmove', ({ touches }) => touches[0] && point(touches[0]), passive)
    window.addEventListener('scroll', () => (isShiftDue = true), passive)
    window.addEventListener('wheel', turnWheel, { ...passive, passive: settings.scrolls })
    nebula.animate(
      { opacity: settings.nebula },
      { duration: 5200, easing: 'ease-in-out', direction: 'alternate', iterations: Infinity },
    )
    stopMoving = eachFrame(step)
  }
  return () => {
    stopMoving()
    stopFitting()
    listeners.abort()
    removeLayers()
  }
}

function scrolledShare(): number {
  const way = Math.max(1, document.documentElement.scrollHeight - window.innerHeight)
  return clamp(window.scrollY / way, 0, 1)
}
