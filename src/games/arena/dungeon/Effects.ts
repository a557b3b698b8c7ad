/*
 * Keeps short-lived sparks, texts and the strength of the shaking. `burst`, `say` and `shake` add
 * to them, and `pass` ages them all by the same number of seconds and drops what has run out, so
 * it has to be called steadily.
 */
import type { Point } from '../play/points'

export interface Particle extends Point {
  /** In seconds. */
  life: number
  size: number
  color: string
  /**
   * In tiles per second, like `vy`.
   */
  vx: number
  vy: number
}

export interface FloatingText extends Point {
  text: string
  color: string
  life: number
}

const MOST_PARTICLES = 120
/** The strongest shaking in px, and how much of it ends in a second. */
const SHAKE = { most: 12, calm: 24 }

/** Everything that has no effect on the game: sparks, rising figures and the shaking. */
export class Effects {
  particles: Particle[] = []
  floatingTexts: FloatingText[] = []
  shakeIntensity = 0

  /**
   * Stops at the limit, so a burst can come out smaller or empty. `chance` has to return numbers
   * from 0 to 1.
   */
  burst({ x, y }: Point, color: string, count: number, chance: () => number): void {
    for (let index = 0; index < count && this.particles.length < MOST_PARTICLES; index++) {
      const angle = chance() * 2 * Math.PI
      const speed = 1 + 3 * chance()
      const [vx, vy] = [Math.cos(angle) * speed, Math.sin(angle) * speed]
      this.particles.push({
        x,
        y,
        vx,
        vy,
        color,
        size: 2 + 2 * chance(),
        life: 0.3 + 0.3 * chance(),
      })
    }
  }

  say(text: string, { x, y }: Point, color: string, life = 0.7): void {
    this.floatingTexts.push({ text, x, y: y - 0.6, color, life })
  }

  shake(px: number): void {
    // The stronger shake wins; they don't add up. Even the strongest ends after half a second.
    this.shakeIntensity = Math.min(SHAKE.most, Math.max(this.shakeIntensity, px))
  }

  pass(seconds: number): void {
    for (const particle of this.particles) {
      particle.x += particle.vx * seconds
      particle.y += particle.vy * seconds
      particle.life -= seconds
    }
    for (const text of this.floatingTexts) {
      text.y -= 0.8 * seconds
      text.life -= seconds
    }
    this.particles = this.particles.filter(({ life }) => life > 0)
    this.floatingTexts = this.floatingTexts.filter(({ life }) => life > 0)
    this.shakeIntensity = Math.max(0, this.shakeIntensity - SHAKE.calm * seconds)
  }
}
