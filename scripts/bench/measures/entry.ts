/*
 * Lists the screens where visits begin, each with the content that shows it is there and the
 * element to tap; the shared `visit` turns them into measures.
 */
import { AIMS } from '../measure.ts'
import { visit } from '../visit.ts'

export const measures = [
  visit('/login', {
    content: 'form input',
    contentAim: AIMS.contentAtTheDoor,
    tap: (page) => page.getByRole('textbox').first(),
  }),
  visit('/lobby', {
    as: 'maria',
    content: 'main section button img',
    contentAim: AIMS.contentAtTheDoor,
    tap: (page) => page.getByRole('button', { name: 'Mi Bolso' }),
    tapAim: AIMS.firstDialog,
  }),
  visit('/profile?open=send', {
    as: 'maria',
    content: '[role=dialog] input',
    paintAim: 3500,
    tap: (page) => page.getByRole('dialog').getByRole('textbox').first(),
  }),
]
