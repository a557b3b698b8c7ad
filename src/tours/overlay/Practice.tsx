/*
 * Chooses the practice screen from the flags of the tutorial context and gives it the means to go
 * on. Inbox and bingo practices lie in `Cover`, which takes the whole screen; the calculator,
 * wallet and market lie in `Companion`, which keeps space for the step's card. Finishing a
 * practice calls `advanceAfterAction`, which moves the tour to its next step.
 */
import { type CSSProperties, type ReactNode, useRef, useState } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { useTimeout } from '@/ui/useTimeout'
import { BingoTutorialSimulation } from '../practice/BingoTutorialSimulation'
import { SimulatedBsCalculator } from '../practice/SimulatedBsCalculator'
import { SimulatedInbox } from '../practice/SimulatedInbox'
import { SimulatedMarketPurchase } from '../practice/SimulatedMarketPurchase'
import { SimulatedWallet } from '../practice/SimulatedWallet'
import { useTutorial } from '../TutorialProvider'
import { useExitAnimation } from './useExitAnimation'

/**
 * With a root font size of 16px the breakpoint is 30.0625 × 16 = 481px: up to 480px the practice
 * sits at the bottom edge, above that it is centred.
 */
const FRAME =
  'tour-fade fixed inset-0 flex items-end justify-center min-[30.0625rem]:items-center min-[30.0625rem]:px-6 min-[30.0625rem]:pb-6'

/** A practice that covers the whole screen, also the step's card. Its "Saltar" leaves the tour. */
function Cover({ children }: { children: ReactNode }) {
  const { skipTutorial } = useTutorial()
  const frame = useRef<HTMLDivElement>(null)
  useExitAnimation(frame, 'tour-fade-leaves')
  return (
    <div ref={frame} className={cx(FRAME, 'z-10000 pt-18')}>
      <Button look="quiet" className="absolute top-3 right-3" onClick={skipTutorial}>
        Saltar
      </Button>
      {children}
    </div>
  )
}

/** A practice that leaves room for the step's card: above it, or beside it on a wide screen. */
function Companion({ cardHeight, children }: { cardHeight: number; children: ReactNode }) {
  const frame = useRef<HTMLDivElement>(null)
  useExitAnimation(frame, 'tour-fade-leaves')
  return (
    <div
      ref={frame}
      className={cx(FRAME, 'z-9997 pt-[calc(var(--card)+1.5rem)] lg:pt-6 lg:pr-0 lg:pl-84')}
      style={{ '--card': `${cardHeight}px` } as CSSProperties}
    >
      {children}
    </div>
  )
}

/** The practice screen that belongs to the current step. */
export function Practice({ cardHeight }: { cardHeight: number }) {
  const tour = useTutorial()
  const goOn = tour.advanceAfterAction
  const [isWon, setIsWon] = useState(false)
  // The delay is null until the game is won; then the win stays in view for 3 seconds before the
  // tour goes on. `TourLayer` gives each step its own key, so `isWon` starts as false again on the
  // next one.
  useTimeout(isWon ? 3000 : null, goOn)
  if (tour.showSimulatedInbox) {
    return (
      <Cover>
        <SimulatedInbox onAccept={goOn} />
      </Cover>
    )
  }
  // Both steps use the same simulation and differ in the phase in which it opens.
  if (tour.showSimulatedModal || tour.showSimulatedGame) {
    return (
      <Cover>
        <BingoTutorialSimulation
          phase={tour.showSimulatedGame ? 'play' : 'create-room'}
          onRoomCreated={goOn}
          onBingoWon={() => setIsWon(true)}
        />
      </Cover>
    )
  }
  // At most one of these flags is true, so the frame holds one practice at a time.
  return (
    <Companion cardHeight={cardHeight}>
      {tour.showSimulatedBsCalculator && <SimulatedBsCalculator onComplete={goOn} />}
      {tour.showSimulatedWallet && <SimulatedWallet phase={tour.walletPhase} onComplete={goOn} />}
      {tour.showSimulatedMarketPurchase && (
        <SimulatedMarketPurchase onComplete={goOn} onPhaseChange={tour.setMarketPurchasePhase} />
      )}
    </Companion>
  )
}
