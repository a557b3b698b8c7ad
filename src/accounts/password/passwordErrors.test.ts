/*
 * Runs `passwordErrors` on whole sets of texts and compares the complete result, so an unexpected
 * message in another field fails as well.
 */
import { expect, test } from 'vitest'
import { passwordErrors } from './passwordErrors'

test.each([
  ['old123', 'new123', 'new123', {}],
  ['old123', 'new12', 'new12', { new_password: 'Mínimo 6 caracteres' }],
  ['old123', 'old123', 'old123', { new_password: 'Debe ser diferente a la actual' }],
  ['old123', 'new123', 'new124', { new_password_confirm: 'Las contraseñas no coinciden' }],
  // The former password is empty for a first one, or if it was forgotten.
  ['', 'new123', 'new123', {}],
  [
    '',
    '',
    '',
    { new_password: 'Mínimo 6 caracteres', new_password_confirm: 'Confirma la contraseña' },
  ],
])('from "%s" to "%s", again "%s"', (current_password, new_password, again, shown) => {
  // `again` is the confirmation. The row with three empty texts yields two messages, as an empty
  // confirmation equals the empty password.
  const texts = { current_password, new_password, new_password_confirm: again }
  expect(passwordErrors(texts)).toEqual(shown)
})
