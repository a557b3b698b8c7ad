/*
 * Checks which words a buyer reads after a validation refusal, for each shape that its errors can
 * take.
 */
import { expect, test } from 'vitest'
import { getBackendErrorMessage, HttpFailure } from '@/core/net/failures'
import { withValidationDetail } from './validation'

// Of texts by field, only the first field's first text is shown; without errors, the fallback is.
test.each([
  ['Falta el nombre', 'Falta el nombre'],
  [['Falta el nombre', 'Falta la fecha'], 'Falta el nombre | Falta la fecha'],
  [{ name: ['Muy corto', 'Muy feo'], date: 'Falta' }, 'Muy corto'],
  [{ date: 'Falta la fecha' }, 'Falta la fecha'],
  [undefined, 'Error al pagar'],
])('a refusal with the errors %j says "%s"', async (errors, said) => {
  const body = { error: 'Validation error', message: 'Validation error', errors }
  // The first handler throws again, so the second turns that error into a value.
  const failure = await Promise.reject(new HttpFailure('POST', '/', 400, body))
    .catch(withValidationDetail)
    .catch((error: unknown) => error)
  expect(getBackendErrorMessage(failure, 'Error al pagar')).toBe(said)
})
