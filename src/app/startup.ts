import { isNativeShell } from '@/core/environment'
import { reloadOnce } from '@/core/loadCode'
import { shellBackKey } from '@/core/nativeShell'
import { captureReferral } from '@/core/referral'
import { applyTheme } from '@/core/theme'
import { watchTypedWork } from '@/core/typedWork'
import { replaceBackKey } from '@/ui/closeRequests'

const CODE_FAILURES = ['ChunkLoadError', 'Loading chunk', 'Loading CSS chunk']

/** What the page needs once the application is on screen; returns how to undo it. */
export function runAppStartup(): () => void {
  const root = document.documentElement
  const measure = () => root.style.setProperty('--vh', `${window.innerHeight * 0.01}px`)
  const onError = ({ message }: ErrorEvent) => {
    if (CODE_FAILURES.some((known) => message.includes(known))) reloadOnce()
  }
  measure()
  applyTheme()
  captureReferral(new URLSearchParams(window.location.search).get('ref'))
  window.addEventListener('resize', measure)
  window.addEventListener('error', onError)
  if (isNativeShell) replaceBackKey(shellBackKey)
  const stopWatching = watchTypedWork()
  return () => {
    stopWatching()
    window.removeEventListener('resize', measure)
    window.removeEventListener('error', onError)
  }
}
