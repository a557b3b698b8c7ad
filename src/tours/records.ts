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
  /** Where the tooltip stands; by default below the target. */
  position?: TooltipPosition
  /** The page that a "navigate" step opens when it begins. */
  navigateTo?: string
  /** What a "simulate-wallet" step practises; by default buying. */
  phase?: WalletPhase
}

export interface TutorialConfig {
  id: string
  name: string
  description: string
  steps: TutorialStep[]
}

/** Whether the step is a practice, which goes on by itself: its card has no button for it. */
export const isPractice = ({ action }: TutorialStep): boolean => action.startsWith('simulate-')
