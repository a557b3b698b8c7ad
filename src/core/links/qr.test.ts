/*
 * Runs a failed QR download twice, so that one test covers both ways out: the clipboard takes the
 * link, then refuses it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { toast } from '@/ui/overlays/toast'
import { downloadQrForUrl, qrDataUrl } from './qr'

vi.mock('qrcode', () => ({
  toDataURL: () => Promise.reject(new Error('too long')),
}))
afterEach(() => vi.unstubAllGlobals())

test('where no QR code can be drawn, the link is copied, or shown to be copied by hand', async () => {
  // The order matters: the first download uses up the successful copy, and the second gets the
  // rejection that leads to the prompt.
  const writeText = vi.fn().mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error())
  const prompt = vi.fn()
  // Without a window both functions return before drawing, and the failure under test would never
  // occur.
  vi.stubGlobal('window', { prompt })
  vi.stubGlobal('navigator', { clipboard: { writeText }, onLine: true })
  const error = vi.spyOn(toast, 'error')

  expect(await qrDataUrl('https://tarvoqor.example')).toBeNull()
  await downloadQrForUrl('https://tarvoqor.example')
  expect(error).toHaveBeenCalledWith('No se pudo generar el QR. Copiamos el enlace en su lugar.')
  expect(writeText).toHaveBeenCalledWith('https://tarvoqor.example')
  expect(prompt).not.toHaveBeenCalled()

  await downloadQrForUrl('https://tarvoqor.example')
  expect(prompt).toHaveBeenCalledWith('Copia este enlace:', 'https://tarvoqor.example')
})
