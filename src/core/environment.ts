import { parseUrl } from './parseUrl'
import { API_BASE_URL, BACKEND_HOSTING_DOMAIN, PUBLIC_WEB_ORIGIN } from './settings'

interface NativeBridge {
  isNativePlatform?: () => boolean
}

declare global {
  interface Window {
    Capacitor?: NativeBridge
  }
}

/** The scheme under which the Android shell serves the application. */
export const NATIVE_SHELL_SCHEME = 'capacitor'

const hostOf = (origin: string) => parseUrl(origin)?.hostname ?? ''

export interface PageAddress {
  hostname: string
  protocol: string
}

export function readEnvironment(
  page: PageAddress,
  bridge: NativeBridge | undefined,
  settings = { publicOrigin: PUBLIC_WEB_ORIGIN, hostingDomain: BACKEND_HOSTING_DOMAIN },
) {
  const { hostname } = page
  const publicHost = hostOf(settings.publicOrigin)
  const isLocalHost = hostname === 'localhost' || hostname === '127.0.0.1'
  const isPrivateNetworkHost = /^(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.)/.test(hostname)
  const isNativeShell =
    bridge !== undefined &&
    (bridge.isNativePlatform?.() === true || page.protocol === `${NATIVE_SHELL_SCHEME}:`)
  const isProductionHost =
    !isLocalHost &&
    (isNativeShell ||
      (publicHost !== '' && (hostname === publicHost || hostname === `www.${publicHost}`)) ||
      (settings.hostingDomain !== '' && hostname.includes(settings.hostingDomain)))
  return { isLocalHost, isPrivateNetworkHost, isNativeShell, isProductionHost }
}

const page: PageAddress =
  typeof window === 'undefined' ? { hostname: '', protocol: '' } : window.location
const bridge = typeof window === 'undefined' ? undefined : window.Capacitor

export const { isLocalHost, isPrivateNetworkHost, isNativeShell, isProductionHost } =
  readEnvironment(page, bridge)

/** Where the calls to the back end go. */
export const baseOrigin = isProductionHost ? PUBLIC_WEB_ORIGIN : API_BASE_URL
