import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { tabUserId } from '@/core/session/storedSession'

/** How many steps of this page are in the history, up to the current one. */
const stepsNow = (): number => window.history.state?.steps ?? 0

/**
 * Removes the steps that a reload, or a link out of a game, has left in the history: each of them
 * takes a press of Back that does nothing.
 */
export function useNoOldSteps(): void {
  useEffect(() => {
    if (stepsNow() > 0) window.history.go(-stepsNow())
  }, [])
}

/**
 * Leaves the page for good. Its own steps are removed first, as Back on the next page would lead to
 * one.
 */
export function withoutOwnSteps(leave: () => void): void {
  if (stepsNow() === 0) return leave()
  window.addEventListener('popstate', leave, { once: true })
  window.history.go(-stepsNow())
}

/**
 * While `isOn`, Back calls `onBack` and stays on the page: the state of a game has no address of
 * its own. Turn it on after a press only, since browsers skip steps that were added without one.
 */
export function useBackStep(isOn: boolean, onBack: () => void): void {
  const act = useEffectEvent(onBack)
  // A layout effect: on a busy phone, other effects run long after the screen shows the new state.
  useLayoutEffect(() => {
    if (!isOn) return
    const own = stepsNow() + 1
    const { state } = window.history
    // With the same number that the router gives its own steps.
    window.history.pushState({ ...state, idx: (state?.idx ?? 0) + 1, steps: own }, '')
    const onMove = () => stepsNow() < own && act()
    window.addEventListener('popstate', onMove)
    return () => {
      window.removeEventListener('popstate', onMove)
      // Removes the step, unless Back has done so or the page has changed. After the end of a
      // session, going back prevents the login from opening.
      if (stepsNow() === own && tabUserId()) window.history.back()
    }
  }, [isOn])
}
