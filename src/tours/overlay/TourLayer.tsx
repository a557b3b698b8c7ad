/*
 * Lays the tour over the page: a backdrop, and on it either a prompt or the current step.
 * `TourLayer` decides whether the page stays usable and otherwise makes it inert. `Step` then
 * draws a celebration alone, or a combination of highlight, card and practice. The card's measured
 * height returns to `Step`, which uses it to place the card and to leave room for the practice.
 */
import './tours.css'
import { type RefObject, Suspense, useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { lazyPart } from '@/core/screens/lazyPart'
import { cx } from '@/ui/cx'
import { endTourWhenCalled } from '@/ui/overlays/nextPage'
import { isPractice, type TutorialStep } from '../records'
import { useTutorial } from '../TutorialProvider'
import { Highlight } from './Highlight'
import { placeTooltip } from './placement'
import { TourCard } from './TourCard'
import { TourPrompt } from './TourPrompt'
import { TutorialCelebration } from './TutorialCelebration'

/**
 * Shared by the lazy component and the early load in `TourLayer`, so both ask for the same module.
 */
const loadPractice = () => import('./Practice').then((m) => m.Practice)
const Practice = lazyPart(loadPractice)

/**
 * Defined outside the hook to keep its identity; `useSyncExternalStore` subscribes again whenever
 * it gets a different function.
 */
const onResize = (listener: () => void) => {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}
/**
 * Two stores that each give a number: a snapshot that built a new object on each read would never
 * compare as equal.
 */
const useScreenSize = () => ({
  width: useSyncExternalStore(onResize, () => window.innerWidth),
  height: useSyncExternalStore(onResize, () => window.innerHeight),
})

/** While the page is covered, keyboard and screen readers can't reach it either. */
function useInertPage(layer: RefObject<HTMLElement | null>, isCovered: boolean): void {
  useEffect(() => {
    if (!isCovered) return
    // Takes the siblings of the layer. Parts that are already inert are left out, so that the
    // cleanup doesn't release what something else has blocked.
    const page = [...layer.current!.parentElement!.children]
      .filter((part) => part instanceof HTMLElement)
      .filter((part) => part !== layer.current && !part.inert)
    for (const part of page) part.inert = true
    // Runs when the page opens up again and when the layer goes away, and releases just the parts
    // collected above.
    return () => {
      for (const part of page) part.inert = false
    }
  }, [layer, isCovered])
}

/**
 * The key in `TourLayer` mounts this anew for each step, so the state below starts afresh.
 */
function Step({ step }: { step: TutorialStep }) {
  const tour = useTutorial()
  const screen = useScreenSize()
  // 0 until the card reports its height for the first time.
  const [cardHeight, setCardHeight] = useState(0)
  // These practices take the whole screen, so the card is left out.
  const isCovered = tour.showSimulatedInbox || tour.showSimulatedModal || tour.showSimulatedGame
  const place = placeTooltip({
    screen,
    height: cardHeight,
    target: tour.targetRect,
    position: step.position,
    isWithPractice: isPractice(step),
  })
  // Replaces the card and its buttons; the tour goes on through `onDone`.
  if (tour.showCelebration) {
    return (
      <TutorialCelebration
        title={step.title}
        subtitle={step.text}
        durationMs={5000}
        onDone={tour.advanceAfterAction}
      />
    )
  }
  return (
    <>
      {!isPractice(step) && step.target && (
        <Highlight target={step.target} {...{ place, screen }} />
      )}
      {!isCovered && <TourCard step={step} place={place} onResize={setCardHeight} />}
      <Suspense>{isPractice(step) && <Practice cardHeight={cardHeight} />}</Suspense>
    </>
  )
}

/** Everything that a tour lays over the page. */
export function TourLayer() {
  const { promptData, tutorialConfig, tutorialId, currentStep, targetRect, skipTutorial } =
    useTutorial()
  const layer = useRef<HTMLDivElement>(null)
  const step = tutorialConfig?.steps[currentStep]
  // With these actions the user works with the live page or looks at it, so the backdrop lets
  // clicks through. A prompt, a missing step or another action covers the page.
  const isPageOpen =
    !promptData && ['highlight-wait-click', 'navigate', 'center'].includes(step?.action ?? '')
  useInertPage(layer, !isPageOpen)
  // What `endTourWhenCalled` returns becomes the cleanup of the effect.
  useEffect(() => endTourWhenCalled(skipTutorial), [skipTutorial])
  useEffect(() => {
    // Loads while the first step is read. If this fails, the practice loads it again.
    loadPractice().catch(() => undefined)
  }, [])
  return (
    <div ref={layer} data-quick className="fixed z-9990 print:hidden">
      <div
        className={cx(
          'tour-fade fixed inset-0 z-9991',
          isPageOpen ? 'pointer-events-none' : 'bg-(--tour-dusk)',
          // A highlighted element must be sharp.
          !(isPageOpen && targetRect) && 'backdrop-blur-[2px]',
        )}
      />
      {promptData ? (
        <TourPrompt prompt={promptData} />
      ) : (
        step && <Step key={`${tutorialId}/${currentStep}`} step={step} />
      )}
    </div>
  )
}
