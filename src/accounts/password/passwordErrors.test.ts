import { expect, test } from 'vitest'
import { passwordErrors } from './passwordErrors'

const errors = (current: string, next: string, again: string, hasPassword = true) =>
  passwordErrors(
    { current_password: current, new_password: next, new_password_confirm: again },
    hasPassword,
  )

test.each([
  ['old123', 'new123', 'new123', {}],
  ['old123', 'new12', 'new12', { new_password: 'Mínimo 6 caracteres' }],
  ['old123', 'old123', 'old123', { new_password: 'Debe ser diferente a la actual' }],
  ['old123', 'new123', 'new124', { new_password_confirm: 'Las contraseñas no coinciden' }],
  [
    '',
    '',
    '',
    {
      current_password: 'Contraseña actual requerida',
      new_password: 'Debe ser diferente a la actual',
      new_password_confirm: 'Confirma la contraseña',
    },
  ],
])('from "%s" to "%s", again "%s"', (current, next, again, shown) => {
  expect(errors(current, next, again)).toEqual(shown)
})

test('a first password has no former one to differ from', () => {
  expect(errors('', 'new123', 'new123', false)).toEqual({})
})
