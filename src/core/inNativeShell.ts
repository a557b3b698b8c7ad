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
 * scheme or a host name that nobody else can open.
 */
export const isInNativeShell = (page: PageAddress, bridge: NativeBridge | undefined): boolean =>
  bridge?.isNativePlatform?.() === true || page.protocol === 'capacitor:'
