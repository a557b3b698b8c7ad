/*
 * Works out once, at load, where the page runs, and from that the origin that the back end is
 * called at. readEnvironment takes address, bridge and settings as arguments, so it can be tried
 * on made-up ones; the constants below hold its answer for the real page.
 */
import { isInNativeShell, type NativeBridge, type PageAddress } from './inNativeShell'
import { parseUrl } from './parseUrl'
import { API_BASE_URL, BACKEND_HOSTING_DOMAIN, PUBLIC_WEB_ORIGIN } from './settings'

const hostOf = (origin: string) => parseUrl(origin)?.hostname ?? ''

export function readEnvironment(
  page: PageAddress,
  bridge: NativeBridge | undefined,
  settings = { publicOrigin: PUBLIC_WEB_ORIGIN, hostingDomain: BACKEND_HOSTING_DOMAIN },
) {
  const { hostname } = page
  const publicHost = hostOf(settings.publicOrigin)
  const isLocalHost = hostname === 'localhost' || hostname === '127.0.0.1'
  const isPrivateNetworkHost = /^(10\.|192\.168\.|172\.(1[6-9]|2\d|3[01])\.)/.test(hostname)
  const isNativeShell = isInNativeShell(page, bridge)
  // The checks for '' matter: any host name includes the empty string, so without them an unset
  // hosting domain would turn each page into production.
  const isProductionHost =
    !isLocalHost &&
    (isNativeShell ||
      (publicHost !== '' && (hostname === publicHost || hostname === `www.${publicHost}`)) ||
      (settings.hostingDomain !== '' && hostname.includes(settings.hostingDomain)))
  return { isLocalHost, isPrivateNetworkHost, isNativeShell, isProductionHost }
}

/**
 * Without a window the host name is empty, which matches none of the host checks.
 */
const page: PageAddress =
  typeof window === 'undefined' ? { hostname: '', protocol: '' } : window.location
const bridge = typeof window === 'undefined' ? undefined : window.Capacitor

export const { isLocalHost, isPrivateNetworkHost, isNativeShell, isProductionHost } =
  readEnvironment(page, bridge)

/** The origin that calls to the back end go to. */
export const baseOrigin = isProductionHost ? PUBLIC_WEB_ORIGIN : API_BASE_URL
