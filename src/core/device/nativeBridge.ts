import { readEnvironment } from '@/core/environment'

/** Whether the application runs inside the Android shell. */
export const isNativePlatform = (): boolean =>
  readEnvironment(window.location, window.Capacitor).isNativeShell

/** The shell's camera and its scanner both report a cancelled capture with a code like this. */
const isCancelled = (error: unknown) =>
  /^OS-PLUG-\w+-0006$/.test(String((error as { code?: unknown } | null)?.code))

/** Asks for the camera when it hasn't been allowed yet; false when it stays forbidden. */
export async function requestCameraPermission(): Promise<boolean> {
  const { Camera } = await import('@capacitor/camera')
  const { camera } = await Camera.requestPermissions({ permissions: ['camera'] })
  return camera === 'granted' || camera === 'limited'
}

/** A picture from the device's camera; null when the user cancels. */
export async function takePhoto(): Promise<File | null> {
  const { Camera } = await import('@capacitor/camera')
  try {
    // Large enough to read a receipt, small enough for a slow connection.
    const { webPath } = await Camera.takePhoto({
      quality: 80,
      targetWidth: 1600,
      targetHeight: 1600,
    })
    if (!webPath) return null
    const picture = await (await fetch(webPath)).blob()
    return new File([picture], `foto-${Date.now()}.jpg`, { type: 'image/jpeg' })
  } catch (error) {
    if (isCancelled(error)) return null
    throw error
  }
}

interface QrScanner {
  scanBarcode: (options: object) => Promise<{ ScanResult?: string }>
}
const QR_CODES_ONLY = 0
let scanner: QrScanner | undefined

/**
 * The text of a QR code read with the shell's scanner; empty when the user cancels. The scanner is
 * called by its name, because its package would add a second scanner, for browsers.
 */
export async function scanQrNative(): Promise<string> {
  const { registerPlugin } = await import('@capacitor/core')
  scanner ??= registerPlugin<QrScanner>('CapacitorBarcodeScanner')
  try {
    const { ScanResult } = await scanner.scanBarcode({
      hint: QR_CODES_ONLY,
      scanInstructions: 'Apunta la cámara al código QR',
      scanButton: false,
      scanText: ' ',
      cancelButtonAccessibilityLabel: 'Cerrar escáner',
    })
    return ScanResult ?? ''
  } catch (error) {
    if (isCancelled(error)) return ''
    throw error
  }
}
