/*
 * Checks which files `readImageAsDataUrl` takes and the message for each refusal, with a reader
 * that answers by the file's name. Refusals are expected as results, since the function never
 * rejects.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readImageAsDataUrl } from './imageFiles'

const image = (bytes: number, type = 'image/png') =>
  new File([new Uint8Array(bytes)], 'foto.png', { type })
const MB = 1_048_576

/** Stands in for the browser's FileReader, which Node lacks. */
class Reader extends EventTarget {
  result = ''
  /**
   * It is null even after an error event, so `readAsDataUrl` rejects with an error of its own.
   */
  error = null
  readAsDataURL(file: File) {
    // The bytes are left out, so a file that is read gives just this beginning.
    this.result = `data:${file.type};base64,`
    queueMicrotask(() => this.dispatchEvent(new Event(file.name === 'rota.png' ? 'error' : 'load')))
  }
}
beforeEach(() => vi.stubGlobal('FileReader', Reader))
afterEach(() => vi.unstubAllGlobals())

const refused = (error: string) => ({ base64: '', error })
// The limit itself is allowed: 5 * 1,048,576 = 5,242,880 bytes pass, and one byte more is refused.
test.each([
  ['of exactly the limit', image(5 * MB), 5, { base64: 'data:image/png;base64,' }],
  ['too large', image(5 * MB + 1), 5, refused('El archivo excede el tamaño máximo de 5MB')],
  [
    'too large for its form',
    image(MB + 1),
    1,
    refused('El archivo excede el tamaño máximo de 1MB'),
  ],
  [
    'of another type',
    image(10, 'image/svg+xml'),
    5,
    refused('Tipo de archivo no válido. Solo se permiten: JPG, PNG, WEBP, GIF'),
  ],
  [
    'that breaks while it is read',
    new File(['x'], 'rota.png', { type: 'image/png' }),
    5,
    refused('Error al procesar la imagen'),
  ],
])('an image %s', async (_, file, limit, result) => {
  expect(await readImageAsDataUrl(file, limit)).toEqual(result)
})
