/*
 * Measures visits to the profile of Luis, with the button for its settings as the tap.
 */
import type { Measure } from '../measure.ts'
import { visit } from '../visit.ts'

export const measures: Measure[] = [
  visit('/profile', {
    as: 'luis',
    content: '[data-tutorial-target=profile-fires-balance]',
    tap: (page) => page.getByRole('button', { name: 'Configuración de perfil' }),
  }),
]
