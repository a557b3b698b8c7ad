import { isNativeShell } from '@/core/environment'
import { HttpFailure, logFailure } from '@/core/net/failures'
import { type AppVersionInfo, demandUpdate, http } from '@/core/net/http'
import { isOlderVersion } from './android/versions'
import { getAppVersion } from './nativeShell'

/** Inside the Android shell: demands an update when the back end no longer takes this version. */
export async function checkNativeVersion(): Promise<void> {
  if (!isNativeShell) return
  const installed = await getAppVersion()
  try {
    const latest = await http.get<AppVersionInfo>('/api/app/android/latest', {
      params: { _ts: Date.now() },
    })
    if (installed && latest.minVersion && isOlderVersion(installed, latest.minVersion)) {
      demandUpdate({ ...latest, currentVersion: installed })
    }
  } catch (error) {
    // A 426 has already opened the dialog with its own data.
    if (!(error instanceof HttpFailure && error.status === 426)) {
      logFailure('No se pudo verificar la versión:', error)
    }
  }
}

/** Listens for links that open the Android app; the returned function stops it. */
export function onAppLink(handle: (address: string) => void): () => void {
  const listening = import('@capacitor/app').then(({ App }) =>
    App.addListener('appUrlOpen', ({ url }) => handle(url)),
  )
  listening.catch((error: unknown) => logFailure('Sin enlaces de la aplicación:', error))
  return () => void listening.then((listener) => listener.remove()).catch(() => undefined)
}
