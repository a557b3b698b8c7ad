import type { Locator, Page } from '@playwright/test'
import { AIMS, type Measure, ms } from './measure.ts'

interface Visit extends Pick<Measure, 'as' | 'prepare'> {
  /** Selects what people come for: a product, not the heading above the skeleton. */
  content: string
  contentAim?: number
  /** Differs where the content opens above a page that is larger and comes after it. */
  paintAim?: number
  /** The tap that people make most here. */
  tap: (page: Page) => Locator
  tapAim?: number
}

/** The first visit to a path, the answer to a tap there, and the next visit. */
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
