import wasmUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'
import { logFailure } from '@/core/net/failures'
import { loadCode } from '@/core/screens/loadCode'

interface Detector {
  detect: (video: HTMLVideoElement) => Promise<{ rawValue: string }[]>
}

interface DetectorClass {
  new (options: { formats: 'qr_code'[] }): Detector
  getSupportedFormats: () => Promise<readonly string[]>
}

declare global {
  interface Window {
    BarcodeDetector?: DetectorClass
  }
}

const SCAN_MS = 15_000

/** The browser's own reader, which Android phones have, or one of 900 kB that is loaded. */
async function loadDetector(): Promise<Detector> {
  const formats = { formats: ['qr_code' as const] }
  const Own = window.BarcodeDetector
  if (Own && (await Own.getSupportedFormats()).includes('qr_code')) return new Own(formats)
  const { BarcodeDetector, prepareZXingModule } = await loadCode(
    () => import('barcode-detector/ponyfill'),
  )
  await prepareZXingModule({ overrides: { locateFile: () => wasmUrl }, fireImmediately: true })
  return new BarcodeDetector(formats)
}

const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve))

/**
 * Shows the rear camera in `video` until it has read a QR code, fails or is stopped. Resolves
 * to the code's text, or null.
 */
export async function scanQrWithCamera(
  video: HTMLVideoElement,
  signal: AbortSignal,
): Promise<string | null> {
  let stream: MediaStream | undefined
  const release = () => stream?.getTracks().forEach((track) => track.stop())
  try {
    stream = await navigator.mediaDevices.getUserMedia({
      video: { facingMode: 'environment' },
      audio: false,
    })
    if (signal.aborted) return null
    signal.addEventListener('abort', release)
    video.srcObject = stream
    const detector = await loadDetector()
    const endsAt = performance.now() + SCAN_MS
    while (!signal.aborted && performance.now() < endsAt) {
      await nextFrame()
      if (!video.videoWidth) continue
      // A frame that can't be read is skipped.
      const codes = await detector.detect(video).catch(() => [])
      const text = codes.find(({ rawValue }) => rawValue.trim())?.rawValue
      if (text) return text
    }
  } catch (error) {
    logFailure('Error escaneando QR (live):', error)
  } finally {
    release()
  }
  return null
}
