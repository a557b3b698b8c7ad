import { useEffect } from 'react'
import { useIsHere } from '@/core/screens/useIsHere'
import { toast } from '@/ui/overlays/toast'

/**
 * For a write whose failure only its own screen shows. If that screen is closed, the returned
 * function shows the failure over any page, until the screen opens again or the write of that
 * `name` is tried again. `isOpen`: the write may have succeeded all the same. `what` continues a
 * "No": "se pidió tu viaje". `isShown`: for a screen that stays mounted while it is closed.
 */
export function useLateFailure(name: string, onShow: () => void, isShown = true) {
  const isHere = useIsHere(isShown)
  useEffect(() => {
    if (isShown) toast.dismiss(name)
  }, [name, isShown])
  return (isOpen: boolean, what: string): void => {
    if (isHere()) return
    const action = { label: 'Ver', onClick: onShow }
    toast.error(`${isOpen ? 'Revisa si' : 'No'} ${what}`, { id: name, duration: Infinity, action })
  }
}
