interface QrScanner {
  scanBarcode: (options: object) => Promise<{ ScanResult?: string }>
}
let scanner: QrScanner | undefined

/** The text of a QR code read with the Android shell's own scanner; empty when there was none. */
export async function scanQrNative(): Promise<string> {
  const { registerPlugin } = await import('@capacitor/core')
  scanner ??= registerPlugin<QrScanner>('CapacitorBarcodeScanner')
  try {
    return (await scanner.scanBarcode({ hint: 0 })).ScanResult ?? ''
  } catch (error) {
    // The scanner's word for "cancelled".
    if ((error as { code?: unknown }).code === 'OS-PLUG-BARC-0006') return ''
    throw error
  }
}
