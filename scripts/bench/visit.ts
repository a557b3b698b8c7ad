import type { Locator, Page } from '@playwright/test'
import { AIMS, type Measure, ms } from './measure.ts'

interface Visit extends Pick<Measure, 'as' | 'prepare'> {
  /** Selects what users come for: a product, not the heading above the skeleton. */
  content: string
  contentAim?: number
  /**
   * The aim for the largest paint, where the content opens above a larger page that comes later.
   */
  paintAim?: number
  /** The most frequent tap on this screen. */
  tap: (page: Page) => Locator
  tapAim?: number
}

/** Measures the first visit to a path, the reaction to a tap there, and the next visit. */
export const visit = (
  path: string,
  {
    content,
    contentAim = AIMS.content,
    paintAim = contentAim,
    tap,
    tapAim = AIMS.tap,
    ...setting
  }: Visit,
): Measure => ({
  name: `visiting ${path}`,
  ...setting,
  async take(phone) {
    const first = await phone.visit(path, content)
    const answer = await phone.answerTo((page) => tap(page).tap())
    const next = await phone.visit(path, content)
    return {
      content: ms(first.content, contentAim),
      'largest paint': ms(first.paint, paintAim),
      blocked: ms(first.blocked, AIMS.blocked),
      tap: ms(answer, tapAim),
      'next visit': ms(next.content, AIMS.nextVisit),
    }
  },
})
