import { useEffect, useEffectEvent } from 'react'
import { onAppLink } from '@/core/device/nativeStart'
import { isNativeShell } from '@/core/environment'
import { loadCode } from '@/core/screens/loadCode'
import type { PersistSession } from './signIn'

const loadFollower = () => loadCode(() => import('./followAppLink'))

/**
 * Inside the Android application: follows the links that open it, also Google's after a sign-in.
 */
export function useAppLinks(persistSession: PersistSession): void {
  const follow = useEffectEvent(
    ({ followAppLink }: Awaited<ReturnType<typeof loadFollower>>, address: string) =>
      followAppLink(address, persistSession),
  )
  useEffect(() => {
    if (!isNativeShell) return
    return onAppLink((address) => void loadFollower().then((code) => follow(code, address)))
  }, [])
}
