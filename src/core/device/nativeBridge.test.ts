/*
 * Runs the camera and scanner functions against Capacitor's real JavaScript side, with only the
 * native end replaced. `shell` answers each plugin call, so every test queues one result or
 * refusal before it calls the bridge.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { requestCameraPermission, scanQrNative, takePhoto } from './nativeBridge'

/** The Android side of the bridge, as the shell puts it into the page. */
const shell = vi.fn<(plugin: string, method: string) => Promise<unknown>>()
/**
 * Capacitor sends a method to the native side only if the plugin's header lists it, and `rtype`
 * makes it go through `nativePromise`.
 */
const plugin = (name: string, ...methods: string[]) => ({
  name,
  methods: methods.map((method) => ({ name: method, rtype: 'promise' })),
})
// These globals must stand before Capacitor loads, which works because the bridge imports its
// packages inside its functions. The returned function cleans up after the last test.
beforeAll(() => {
  vi.stubGlobal('androidBridge', {})
  vi.stubGlobal('Capacitor', {
    nativePromise: shell,
    PluginHeaders: [
      plugin('Camera', 'requestPermissions', 'takePhoto'),
      plugin('CapacitorBarcodeScanner', 'scanBarcode'),
    ],
  })
  return () => vi.unstubAllGlobals()
})
const refusal = (code: string) => Object.assign(new Error('refused'), { code })

test('a photo comes as an image file', async () => {
  // The four base64 characters hold three bytes, which is the size expected below.
  shell.mockResolvedValueOnce({ webPath: 'data:image/jpeg;base64,AAAA' })
  const photo = await takePhoto()
  expect(photo).toMatchObject({ type: 'image/jpeg', size: 3 })
  expect(photo?.name).toMatch(/\.jpg$/)
})

test('a scan gives the text of the code', async () => {
  shell.mockResolvedValueOnce({ ScanResult: 'https://tarvoqor.example/store/cafe/qr' })
  expect(await scanQrNative()).toBe('https://tarvoqor.example/store/cafe/qr')
})

// Only a code that ends in 0006 means cancelled, giving null for a photo and an empty text for a
// scan. Other codes must reach the caller as errors.
test('a cancelled capture is no failure, any other end is', async () => {
  shell.mockRejectedValueOnce(refusal('OS-PLUG-CAMR-0006'))
  expect(await takePhoto()).toBeNull()
  shell.mockRejectedValueOnce(refusal('OS-PLUG-BARC-0006'))
  expect(await scanQrNative()).toBe('')
  shell.mockRejectedValueOnce(refusal('OS-PLUG-CAMR-0007'))
  await expect(takePhoto()).rejects.toThrow('refused')
  shell.mockRejectedValueOnce(refusal('OS-PLUG-BARC-0007'))
  await expect(scanQrNative()).rejects.toThrow('refused')
})

test.each([
  ['granted', true],
  ['denied', false],
])('a camera that is %s', async (camera, isAllowed) => {
  // Photos are denied in both cases, so the answer can come from the camera's state alone.
  shell.mockResolvedValueOnce({ camera, photos: 'denied' })
  expect(await requestCameraPermission()).toBe(isAllowed)
})
