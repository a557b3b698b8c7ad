import { useEffect, useEffectEvent } from 'react'
import { useAuth } from './session'
import type { User } from './user'

/** The user, read anew whenever a dialog about them opens: games and staff change them elsewhere. */
export function useFreshUser(isOpen: boolean): User | null {
  const { user, refreshUser } = useAuth()
  const refresh = useEffectEvent(() => void refreshUser())
  useEffect(() => {
    if (isOpen) refresh()
  }, [isOpen])
  return user
}
