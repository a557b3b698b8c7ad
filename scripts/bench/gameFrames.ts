import { AIMS, type Measure, ms } from './measure.ts'
import type { Phone } from './Phone.ts'

interface Scene extends Pick<Measure, 'name' | 'as' | 'prepare'> {
  path: string
  /** Selects an element that shows that the screen is there. */
  content: string
  /** The phone is held sideways. */
  isWide?: boolean
  /** Leads from the open screen to the moment that is measured. */
  begin?: (phone: Phone) => Promise<unknown>
  /** What the player does during the measurement. */
  play?: (phone: Phone) => Promise<unknown>
}

/** Measures how smoothly a game runs in its fullest scene. */
export const gameFrames = ({ path, content, isWide, begin, play, ...setting }: Scene): Measure => ({
  ...setting,
  async take(phone) {
    await phone.visit(path, content)
    if (isWide) await phone.page.setViewportSize({ width: 844, height: 390 })
    await begin?.(phone)
    const [{ work, pause }] = await Promise.all([phone.frames(), play?.(phone)])
    return { 'work for a frame': ms(work, AIMS.work), 'a frame': ms(pause, AIMS.frame) }
  },
})
