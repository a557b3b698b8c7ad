import { baseOrigin, isNativeShell } from '@/core/environment'
import { readStored, writeStored } from '@/core/storage'

const VERSION_KEY = 'tq_app_version'
export const DEFAULT_DOWNLOAD_URL = '/app/download/android'

/** Asked again at each start: the shell may have been updated since the version was stored. */
let askedVersion: Promise<string | null> | undefined

async function askShellForVersion(): Promise<string | null> {
  try {
    const { App } = await import('@capacitor/app')
    const version = (await App.getInfo()).version.trim()
    if (!version) return null
    writeStored(VERSION_KEY, version)
    return version
  } catch {
    return null
  }
}

/** The installed version of the Android shell; none on the web. */
export async function getAppVersion(): Promise<string | null> {
  if (!isNativeShell) return null
  askedVersion ??= askShellForVersion()
  // The stored version comes second: right after an update it is still the old one.
  return (await askedVersion) ?? (readStored(VERSION_KEY)?.trim() || null)
}

/** Opens an address over the application; rejects when the shell can't. */
export async function openInAppBrowser(url: string): Promise<void> {
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url: new URL(url, window.location.href).href })
}

/**
 * Opens an address in the shell's in-app browser, else in this window. A path leads to the public
 * site: the shell's own host exists only inside it.
 */
export async function openOutside(address: string): Promise<void> {
  const url = new URL(address, baseOrigin || window.location.href).href
  if (isNativeShell) {
    try {
      await openInAppBrowser(url)
      return
    } catch {
      // An older shell has no such browser: leave the page instead.
    }
  }
  window.location.assign(url)
}
