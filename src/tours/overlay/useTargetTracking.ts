/*
 * Ties one tour step to its element on the page. One effect measures again whenever the page
 * changes, scrolls or resizes, a second scrolls the element into view once there is a rect, and a
 * third turns a click on it into the next step. All of them start over when `target` changes, and
 * their cleanups drop pending frames and timers so that nothing late acts on the old step.
 */
import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import { useTutorial } from '../TutorialProvider'
import { findMarkedElement } from './target'

/**
 * Keeps the highlight on the step's target while the page moves or loads, and scrolls the target
 * into view. A press on the target goes on to the next step, and does nothing else.
 */
export function useTargetTracking(target: string): void {
  const { targetRect, updateTargetRect, advanceAfterAction } = useTutorial()
  const measure = useEffectEvent(updateTargetRect)
  const goOn = useEffectEvent(advanceAfterAction)

  useLayoutEffect(() => {
    let frame = 0
    const follow = () => {
      // At most one frame is pending, so a burst of mutations or scroll events ends in a single
      // measurement. Resetting `frame` to 0 lets the next event ask for another.
      frame ||= requestAnimationFrame(() => {
        frame = 0
        measure()
      })
    }
    const changes = new MutationObserver(follow)
    measure()
    changes.observe(document.body, { childList: true, subtree: true })
    // Scroll events of inner containers don't bubble, so only the capture phase brings them to the
    // document.
    document.addEventListener('scroll', follow, { capture: true, passive: true })
    window.addEventListener('resize', follow)
    return () => {
      cancelAnimationFrame(frame)
      changes.disconnect()
      document.removeEventListener('scroll', follow, { capture: true })
      window.removeEventListener('resize', follow)
    }
  }, [target])

  // The effect depends on this boolean and not on the rect, as otherwise each new measurement
  // while scrolling would start the scroll again.
  const isFound = targetRect !== null
  useEffect(() => {
    if (!isFound) return
    const show = setTimeout(
      () =>
        findMarkedElement(target)?.scrollIntoView({
          behavior: 'smooth',
          block: 'center',
          inline: 'center',
        }),
      100,
    )
    // Measures once more when the scroll, which begins at 100 ms, has had some time to move the
    // target.
    const settle = setTimeout(() => measure(), 500)
    return () => {
      clearTimeout(show)
      clearTimeout(settle)
    }
  }, [target, isFound])

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const onClick = (event: MouseEvent) => {
      // Clicks elsewhere pass through untouched. This listener captures at the document, so it
      // stops a click before the target's own handlers get it.
      if (!findMarkedElement(target)?.contains(event.target as Node)) return
      event.preventDefault()
      event.stopPropagation()
      // `timer` isn't cleared after it fires, so a double click on the target can't skip a step.
      timer ??= setTimeout(() => goOn(), 50)
    }
    document.addEventListener('click', onClick, { capture: true })
    return () => {
      clearTimeout(timer)
      document.removeEventListener('click', onClick, { capture: true })
    }
  }, [target])
}
