/*
 * Checks which sentence `getBackendErrorMessage` picks for a failure: the back end's own words if
 * they suit users, else one of the screen's two texts, sometimes with a reason added.
 */
import { expect, test } from 'vitest'
import { getBackendErrorMessage, HttpFailure } from './failures'

/**
 * Without a status the failure counts as unanswered, and its `error` is never looked at.
 */
const answered = (status?: number, error?: string) =>
  new HttpFailure('POST', '/api/x', status, { error })

test.each([
  [answered(400, 'Saldo insuficiente'), 'Saldo insuficiente'],
  [answered(401), 'Clave incorrecta'],
  [answered(), 'No se pudo entrar. No llegó respuesta: revisa tu conexión.'],
  [answered(502), 'No se pudo entrar'],
  [
    answered(429, 'Too many requests'),
    'No se pudo entrar. Demasiados intentos: espera un momento.',
  ],
  [answered(500, 'duplicate key value violates unique constraint'), 'No se pudo entrar'],
  [answered(401, 'Invalid token'), 'Inicia sesión para continuar.'],
  [new Error('Tienda no cargada'), 'Tienda no cargada'],
  [new TypeError('x.map'), 'No se pudo entrar'],
  [{ message: 'Sala llena' }, 'Sala llena'],
  [{ message: 'Invalid token' }, 'No se pudo entrar'],
])('%s is told as %j', (failure, text) => {
  // With no usable words, a 401 takes `refused`, being below 500, and a 502 takes `otherwise`.
  const own = { refused: 'Clave incorrecta', otherwise: 'No se pudo entrar' }
  expect(getBackendErrorMessage(failure, own)).toBe(text)
})
