/*
 * Shows a short burst of round particles as page elements. All hang in one fixed layer that lets
 * clicks through, and a single timer removes the layer with everything in it.
 */
import { PALETTE } from './palette'

const PARTICLES = 28
const FLIGHT_MS = 900
/**
 * Must exceed the flight plus the longest delay, 900 + 150 = 1050 ms, or late particles vanish
 * before they have faded.
 */
const LIFE_MS = 1100

/** An explosion at a point of the window. The browser animates it, so it takes the canvas no time. */
export function explodeAt(x: number, y: number): void {
  const layer = document.createElement('div')
  layer.style.cssText = `position:fixed;left:${x}px;top:${y}px;z-index:100;pointer-events:none`
  document.body.append(layer)
  for (let index = 0; index < PARTICLES; index++) {
    // Even steps of about 0.22 rad plus up to 0.6 of chance, so neighbours may overtake each
    // other.
    const angle = (2 * Math.PI * index) / PARTICLES + 0.6 * Math.random()
    const distance = 30 + 70 * Math.random()
    const colour = Math.random() < 0.5 ? PALETTE.bomb : PALETTE.bombRim
    const particle = document.createElement('div')
    particle.style.cssText = `position:absolute;width:6px;height:6px;margin:-3px;border-radius:50%;background:${colour}`
    layer.append(particle)
    const end = `${distance * Math.cos(angle)}px ${distance * Math.sin(angle)}px`
    particle.animate(
      [
        { translate: '0 0', scale: 1, opacity: 1, filter: 'blur(0)' },
        { opacity: 0.7, filter: 'blur(1px)' },
        { translate: end, scale: 0.15, opacity: 0, filter: 'blur(5px)' },
      ],
      { duration: FLIGHT_MS, delay: 150 * Math.random(), easing: 'ease-out', fill: 'forwards' },
    )
  }
  setTimeout(() => layer.remove(), LIFE_MS)
}
