export interface NativeBridge {
  isNativePlatform?: () => boolean
}

declare global {
  interface Window {
    Capacitor?: NativeBridge
  }
}

export interface PageAddress {
  hostname: string
  protocol: string
}

/**
 * Whether this is the Android application. It serves its pages from inside the phone, under a
 * scheme or host name that exists only there.
 */
export const isInNativeShell = (page: PageAddress, bridge: NativeBridge | undefined): boolean =>
  bridge?.isNativePlatform?.() === true || page.protocol === 'capacitor:'
