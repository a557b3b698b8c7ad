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

/** The browser's own reader, as Android phones have it; else one of ours, which weighs 900 kB. */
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
 * Shows the rear camera in `video` until it reads a QR code, gives up or is stopped, and gives the
 * code's text or nothing.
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
      // A frame that can't be read says nothing about the next one.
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
