import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { tabUserId } from '@/core/session/storedSession'

/** How many steps of this page's own lie in the history, up to the current one. */
const stepsNow = (): number => window.history.state?.steps ?? 0

/**
 * For a screen that begins anew: each step that a reload, or a link out of a game, has left behind
 * would take a press of Back that does nothing.
 */
export function useNoOldSteps(): void {
  useEffect(() => {
    if (stepsNow() > 0) window.history.go(-stepsNow())
  }, [])
}

/** Leaves the page for good: first its own steps go, where the next page would lead back to one. */
export function withoutOwnSteps(leave: () => void): void {
  if (stepsNow() === 0) return leave()
  window.addEventListener('popstate', leave, { once: true })
  window.history.go(-stepsNow())
}

/**
 * While it is on, Back does this and stays on the page: what is played here has no address of its
 * own. To be turned on by a press, since browsers skip steps that nobody asked for.
 */
export function useBackStep(isOn: boolean, onBack: () => void): void {
  const act = useEffectEvent(onBack)
  // Before the screen shows what calls for the step: a busy phone draws it long before other effects.
  useLayoutEffect(() => {
    if (!isOn) return
    const own = stepsNow() + 1
    const { state } = window.history
    // Numbered as the router numbers its own.
    window.history.pushState({ ...state, idx: (state?.idx ?? 0) + 1, steps: own }, '')
    const onMove = () => stepsNow() < own && act()
    window.addEventListener('popstate', onMove)
    return () => {
      window.removeEventListener('popstate', onMove)
      // Not after Back itself, or on another page. Where a session has ended, the login would never open.
      if (stepsNow() === own && tabUserId()) window.history.back()
    }
  }, [isOn])
}
