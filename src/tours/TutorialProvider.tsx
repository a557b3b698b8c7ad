/*
 * Keeps the state of the running tour and shares it, with the functions that change it, through a
 * React context. Starting, going on, going back, skipping and completing all end in `run`, which
 * writes the ref, the saved copy and the state together. The flags in the context value are
 * derived on each render from the `action` of the current step, so the components that draw the
 * tour need no state of their own for what is open. A prompt has separate state and can be shown
 * while no tour runs.
 */
import { createContext, type ReactNode, useContext, useRef, useState } from 'react'
import { useNavigate } from 'react-router'
import { paths } from '@/core/links/paths'
import { writeStored } from '@/core/storage'
import { recordCompletion } from './completedTours'
import { readRunningTour, type RunningTour, saveRunningTour } from './overlay/runningTour'
import { findTargetElement, isSameRect, measureTarget, type TargetRect } from './overlay/target'
import type { MarketPhase, TutorialConfig, TutorialMode, WalletPhase } from './records'

/**
 * Both callbacks are optional. The prompt closes itself after either answer, but it starts no
 * tour: `onAccept` has to do that.
 */
export interface TutorialPrompt {
  title: string
  message: string
  onAccept?: () => void
  onDecline?: () => void
}

/**
 * Each `showSimulated…` flag and `showCelebration` compares the same `action` with a different
 * text, so no two of them are true at once. Without a tour they are all false, and the numbers are
 * 0.
 */
interface Tutorial {
  isActive: boolean
  currentStep: number
  totalSteps: number
  tutorialId: string | null
  mode: TutorialMode
  tutorialConfig: TutorialConfig | null
  targetRect: TargetRect | null
  showCelebration: boolean
  showSimulatedGame: boolean
  showSimulatedModal: boolean
  showSimulatedInbox: boolean
  showSimulatedWallet: boolean
  walletPhase: WalletPhase
  showSimulatedMarketPurchase: boolean
  marketPurchasePhase: MarketPhase
  showSimulatedBsCalculator: boolean
  showPrompt: boolean
  promptData: TutorialPrompt | null
  startTutorial: (tour: TutorialConfig, mode?: TutorialMode) => void
  nextStep: () => void
  prevStep: () => void
  /** Leaves the tour without counting it as completed. */
  skipTutorial: () => void
  completeTutorial: () => void
  /** Goes on after the user has done what the step asks for. */
  advanceAfterAction: () => void
  updateTargetRect: () => void
  findTargetElement: (name: string | undefined) => HTMLElement | null
  showTutorialPrompt: (prompt: TutorialPrompt) => void
  hideTutorialPrompt: () => void
  setMarketPurchasePhase: (phase: MarketPhase) => void
}

/** This tour ends with a lesson in bingo, and then leads to the bingo page. */
const WELCOME_TOUR = 'onboarding-v1'

/**
 * Null stands for a missing provider, which `useTutorial` turns into an error at once, so its
 * callers need no null check.
 */
const TutorialContext = createContext<Tutorial | null>(null)

export function useTutorial(): Tutorial {
  const tutorial = useContext(TutorialContext)
  if (!tutorial) throw new Error('useTutorial must be used within TutorialProvider')
  return tutorial
}

/** Runs one guided tour at a time over the live application. `TutorialOverlay` draws it. */
export function TutorialProvider({ children }: { children: ReactNode }) {
  const navigate = useNavigate()
  // The function itself is passed, so React calls it for the initial state and not on each render.
  // A tour that `run` saved can go on here after a reload.
  const [tour, setTour] = useState(readRunningTour)
  // A ref, as two steps may follow each other before the next render.
  const running = useRef(tour)
  // Null from each change of step until `updateTargetRect` has measured the new target.
  const [targetRect, setTargetRect] = useState<TargetRect | null>(null)
  const [marketPurchasePhase, setMarketPurchasePhase] = useState<MarketPhase>('browse')
  const [promptData, setPromptData] = useState<TutorialPrompt | null>(null)

  // Every change of the tour goes through here; null ends it. The ref is written first, so a
  // second call before the next render already counts from the new step. The measured target and
  // the market phase belong to the step that is left, so both are reset.
  const run = (next: RunningTour | null) => {
    running.current = next
    saveRunningTour(next)
    setTour(next)
    setTargetRect(null)
    setMarketPurchasePhase('browse')
  }

  const completeTutorial = () => {
    // Has to come before `run(null)`, which empties the ref that holds the id.
    if (running.current) recordCompletion(running.current.tutorialConfig.id)
    run(null)
  }

  const nextStep = () => {
    if (!running.current) return
    const { tutorialConfig, mode } = running.current
    // Past the last step there is no entry: in a tour of 3 steps, going on from index 2 looks up
    // `steps[3]`, finds undefined, and so completes the tour.
    const currentStep = running.current.currentStep + 1
    const step = tutorialConfig.steps[currentStep]
    if (step) {
      run({ tutorialConfig, currentStep, mode })
      const { action, navigateTo } = step
      // Without the comparison, a step for the page that is already open would navigate to it
      // again.
      if (action === 'navigate' && navigateTo && navigateTo !== window.location.pathname) {
        void navigate(navigateTo)
      }
    } else {
      completeTutorial()
      // `tutorialConfig` was taken from the ref above, so its id can still be read after the tour
      // has ended.
      if (tutorialConfig.id === WELCOME_TOUR) void navigate(paths.bingo)
    }
  }

  const prevStep = () => {
    // On the first step nothing happens. A step back changes only the index and never navigates.
    if (running.current && running.current.currentStep > 0) {
      run({ ...running.current, currentStep: running.current.currentStep - 1 })
    }
  }

  // Read from the state, not from the ref, so that the whole value describes one render. Undefined
  // without a tour.
  const step = tour?.tutorialConfig.steps[tour.currentStep]
  const action = step?.action
  return (
    <TutorialContext
      value={{
        isActive: tour !== null,
        currentStep: tour?.currentStep ?? 0,
        totalSteps: tour?.tutorialConfig.steps.length ?? 0,
        tutorialId: tour?.tutorialConfig.id ?? null,
        mode: tour?.mode ?? 'first-time',
        tutorialConfig: tour?.tutorialConfig ?? null,
        targetRect,
        // What is open follows from the step alone, so it is right after a step back or a reload
        // too.
        showCelebration: action === 'celebration',
        showSimulatedGame: action === 'simulate-game',
        showSimulatedModal: action === 'simulate-modal',
        showSimulatedInbox: action === 'simulate-inbox',
        showSimulatedWallet: action === 'simulate-wallet',
        walletPhase: step?.phase ?? 'buy',
        showSimulatedMarketPurchase: action === 'simulate-market',
        marketPurchasePhase,
        showSimulatedBsCalculator: action === 'simulate-bcv-calculator',
        showPrompt: promptData !== null,
        promptData,
        // Replaces a tour that is already running, without recording it as completed.
        startTutorial: (tutorialConfig, mode = 'first-time') => {
          setPromptData(null)
          run({ tutorialConfig, currentStep: 0, mode })
        },
        nextStep,
        prevStep,
        skipTutorial: () => {
          writeStored('tq_tutorial_skipped', '1', 'session')
          run(null)
        },
        completeTutorial,
        advanceAfterAction: nextStep,
        updateTargetRect: () => {
          // The ref gives the current step even to a caller that kept this function from an
          // earlier render.
          const now = running.current
          const rect = measureTarget(now?.tutorialConfig.steps[now.currentStep]?.target)
          // Returning the last object when nothing has moved lets React skip the render, so
          // measuring often costs little.
          setTargetRect((last) => (isSameRect(last, rect) ? last : rect))
        },
        findTargetElement,
        showTutorialPrompt: setPromptData,
        hideTutorialPrompt: () => setPromptData(null),
        setMarketPurchasePhase,
      }}
    >
      {children}
    </TutorialContext>
  )
}
