/*
 * Measures the public page of a shared raffle for a visitor without an account, up to the dialog
 * for taking part.
 */
import { RAFFLE_CODES } from '../../../backend/raffles/seed.ts'
import { paths } from '../../../src/core/links/paths.ts'
import { AIMS } from '../measure.ts'
import { visit } from '../visit.ts'

export const measures = [
  visit(paths.publicRaffle(RAFFLE_CODES.moto), {
    content: '[data-idx]',
    contentAim: AIMS.contentAtTheDoor,
    tap: (page) => page.getByRole('button', { name: 'Participar en la Rifa' }),
    tapAim: AIMS.firstDialog,
  }),
]
