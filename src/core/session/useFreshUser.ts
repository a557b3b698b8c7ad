import { useEffect, useEffectEvent } from 'react'
import { useAuth } from './session'
import type { User } from './user'

/** The user, read again whenever a dialog about them opens: other screens change this data. */
export function useFreshUser(isOpen: boolean): User | null {
  const { user, refreshUser } = useAuth()
  const refresh = useEffectEvent(() => void refreshUser())
  useEffect(() => {
    if (isOpen) refresh()
  }, [isOpen])
  return user
}
