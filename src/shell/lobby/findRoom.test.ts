/*
 * Checks what findRoom returns or throws for different answers of the back end, with fetch
 * replaced by a queue of prepared answers. A case with two answers covers the second request, for
 * a raffle, which follows only on ROOM_NOT_FOUND.
 */
import { expect, test, vi } from 'vitest'
import { findRoom } from './findRoom'

const FOUND = '¡Sala encontrada! Redirigiendo...'
const refusal = (body: unknown) => Response.json(body, { status: 404 })
const noRoom = () => refusal({ code: 'ROOM_NOT_FOUND', error: 'No existe' })
/**
 * A function, not a ready promise: a rejection created with the table would stay unhandled until
 * its test ran.
 */
const noAnswer = () => Promise.reject(new TypeError('Failed to fetch'))

test.each([
  ['a room', [Response.json({ redirect_url: '/poker/table/482913' })], FOUND],
  ['a raffle', [noRoom(), Response.json({ raffle: {} })], 'Rifa encontrada, redirigiendo...'],
])('finds %s', async (_what, answers, message) => {
  vi.stubGlobal('window', { location: new URL('https://tarvoqor.example') })
  // Each call takes the next answer, so the raffle case uses up the refusal first and then the
  // raffle.
  vi.stubGlobal('fetch', () => Promise.resolve(answers.shift()))
  expect(await findRoom('482913')).toMatchObject({ message })
})

test.each([
  ['Esta sala ya finalizó', [refusal({ code: 'ROOM_FINISHED', error: 'over' })]],
  ['Esta sala fue cancelada', [refusal({ code: 'ROOM_CANCELLED' })]],
  ['La sala está llena', [refusal({ code: 'ROOM_FULL', error: 'La sala está llena' })]],
  ['Error al buscar sala', [refusal({})]],
  ['Error al buscar sala', [new Response('<html>')]],
  ['Error al buscar sala', [noAnswer]],
  ['Error al buscar sala', [Response.json({ redirect_url: 'https://evil.example/lobby' })]],
  ['Sala no encontrada. Verifica el código', [noRoom(), refusal({})]],
  ['Sala no encontrada. Verifica el código', [noRoom(), new Response('<html>')]],
  ['Error al buscar sala o rifa', [noRoom(), noAnswer]],
])('says "%s"', async (text, answers) => {
  vi.stubGlobal('window', { location: new URL('https://tarvoqor.example') })
  vi.stubGlobal('fetch', () => {
    const answer = answers.shift()
    return typeof answer === 'function' ? answer() : Promise.resolve(answer)
  })
  vi.spyOn(console, 'warn').mockReturnValue()
  // An Error is compared by its whole message. A plain string would match a part, and "Error al
  // buscar sala" is also the start of "Error al buscar sala o rifa".
  await expect(findRoom('482913')).rejects.toThrow(new Error(text))
})
