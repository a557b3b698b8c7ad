import { downloadFile } from '@/core/net/downloadFile'
import { logFailure, wasSaid } from '@/core/net/failures'
import { loadCode } from '@/core/screens/loadCode'
import { toast } from '@/ui/overlays/toast'
import { copyText } from './clipboard'

export type QrLevel = 'L' | 'M' | 'Q' | 'H'

/** Draws a text as a QR code; its generator loads on first use. */
export async function drawQr(
  text: string,
  {
    width = 512,
    margin = 2,
    level = 'M',
  }: { width?: number; margin?: number; level?: QrLevel } = {},
): Promise<string> {
  const { toDataURL } = await loadCode(() => import('qrcode'))
  return toDataURL(text, {
    width,
    margin,
    errorCorrectionLevel: level,
    color: { dark: '#000000ff', light: '#ffffffff' },
  })
}

/** The QR image of an address: a PNG data URL, or null when it can't be drawn. */
export async function qrDataUrl(url: string): Promise<string | null> {
  if (!url || typeof window === 'undefined') return null
  try {
    return await drawQr(url)
  } catch (error) {
    logFailure('Error generando QR:', error)
    return null
  }
}

/** Saves the QR image of an address; when that fails, the address is copied instead. */
export async function downloadQrForUrl(url: string, fileName = 'tarvoqor-qr.png'): Promise<void> {
  if (!url || typeof window === 'undefined') return
  try {
    downloadFile(await drawQr(url), fileName)
    toast.success('QR descargado')
  } catch (error) {
    if (wasSaid(error)) return
    logFailure('Error generando QR:', error)
    toast.error('No se pudo generar el QR. Copiamos el enlace en su lugar.')
    // Where the browser can't copy, the user copies by hand.
    if (!(await copyText(url))) window.prompt('Copia este enlace:', url)
  }
}
