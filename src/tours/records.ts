export type TutorialAction =
  | 'intro'
  | 'highlight-wait-click'
  | 'navigate'
  | 'center'
  | 'celebration'
  | 'simulate-inbox'
  | 'simulate-modal'
  | 'simulate-game'
  | 'simulate-wallet'
  | 'simulate-market'
  | 'simulate-bcv-calculator'

export type TooltipPosition = 'center' | 'top' | 'bottom' | 'left' | 'right'
export type TutorialMode = 'first-time' | 'replay'
export type WalletPhase = 'buy' | 'redeem'
export type MarketPhase = 'browse' | 'product' | 'cart' | 'delivery' | 'payment' | 'success'

export interface TutorialStep {
  /** The `data-tutorial-target` of the element to highlight, or its id. */
  target?: string
  title: string
  text: string
  action: TutorialAction
  /** Where the tooltip goes; below the target unless said otherwise. */
  position?: TooltipPosition
  /** The page that a "navigate" step goes to when it is entered. */
  navigateTo?: string
  /** What a "simulate-wallet" step practises; buying unless said otherwise. */
  phase?: WalletPhase
}

export interface TutorialConfig {
  id: string
  name: string
  description: string
  steps: TutorialStep[]
}

/** Whether a step acts something out; the practice then leads on, not the step's card. */
export const isPractice = ({ action }: TutorialStep): boolean => action.startsWith('simulate-')
