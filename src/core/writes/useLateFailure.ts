import { useEffect } from 'react'
import { useIsHere } from '@/core/screens/useIsHere'
import { toast } from '@/ui/overlays/toast'

/**
 * For a write whose failure its own screen tells. Whoever closes that as soon as they have pressed would wait
 * for what never comes: what this gives says it over any page, until the screen is back or the write of that
 * `name` is tried again. `isOpen`: it may have gone through all the same; `what` reads on from "No", as "se
 * pidió tu viaje". `isShown`: for a screen that stays mounted while it is closed.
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
