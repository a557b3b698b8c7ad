import { focusManager } from '@tanstack/react-query'
import { applyTheme } from '@/core/device/theme'
import { reloadOnce } from '@/core/screens/loadCode'
import { watchTypedWork } from '@/core/screens/typedWork'
import { whenIdle } from '@/core/screens/whenIdle'
import { captureReferral } from '@/core/session/referral'
import { forgetEndedDrafts } from '@/core/session/timedDraft'

const CODE_FAILURES = ['ChunkLoadError', 'Loading chunk', 'Loading CSS chunk']

/** Sets up what the page needs once it shows the application; returns how to undo it. */
export function runAppStartup(): () => void {
  const root = document.documentElement
  const measure = () => root.style.setProperty('--vh', `${window.innerHeight * 0.01}px`)
  const onError = ({ message }: ErrorEvent) => {
    if (CODE_FAILURES.some((known) => message.includes(known))) reloadOnce()
  }
  // The query cache notices a page that was hidden, but not one beside another window.
  const onFocus = () => focusManager.onFocus()
  measure()
  applyTheme()
  captureReferral(new URLSearchParams(window.location.search).get('ref'))
  window.addEventListener('resize', measure)
  window.addEventListener('error', onError)
  window.addEventListener('focus', onFocus)
  const stopWatching = watchTypedWork()
  const stopForgetting = whenIdle(forgetEndedDrafts)
  return () => {
    stopWatching()
    stopForgetting()
    window.removeEventListener('resize', measure)
    window.removeEventListener('error', onError)
    window.removeEventListener('focus', onFocus)
  }
}
