/*
 * Shows the text of the current step with its progress and buttons. The card is placed by its
 * parent but reports its own height through `onResize`, and the parent uses that height to compute
 * the next `place`. Buttons act on the tour through the tutorial context.
 */
import { useEffect, useId, useRef } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { isPractice, type TutorialStep } from '../records'
import { useTutorial } from '../TutorialProvider'
import type { TooltipPlace } from './placement'
import { useExitAnimation } from './useExitAnimation'

/**
 * `current` counts from 0. With `current` 1 and `total` 4 the label reads "Paso 2 de 4": the first
 * dot is half tinted, the second is wide, and the last two are grey.
 */
function Progress({ current, total }: { current: number; total: number }) {
  return (
    <div role="img" aria-label={`Paso ${current + 1} de ${total}`} className="flex gap-1.5">
      {Array.from({ length: total }, (_, index) => (
        <span
          key={index}
          className={cx(
            'h-1.5 rounded-full',
            index === current ? 'w-5 bg-accent' : 'w-1.5',
            index < current && 'bg-accent/50',
            index > current && 'bg-line',
          )}
        />
      ))}
    </div>
  )
}

/**
 * A practice step gets a hint in place of the button, because the practice itself moves the tour
 * on when it is done.
 */
function Forward({ step }: { step: TutorialStep }) {
  const { currentStep, totalSteps, nextStep } = useTutorial()
  if (isPractice(step)) {
    return <span className="text-right text-note text-faint">Juega para continuar</span>
  }
  // In a tour of 4 steps the label changes at index 3. The handler stays the same, as `nextStep`
  // completes the tour when no step follows.
  return (
    // oxlint-disable-next-line jsx-a11y/no-autofocus -- a new step must reach keyboard and reader
    <Button autoFocus className="px-4!" onClick={nextStep}>
      {currentStep === totalSteps - 1 ? 'Finalizar' : 'Siguiente'}
    </Button>
  )
}

/** A step's text, with buttons to go on, back and out. */
export function TourCard({
  step,
  place,
  onResize,
}: {
  step: TutorialStep
  place: TooltipPlace
  onResize: (height: number) => void
}) {
  const { currentStep, totalSteps, prevStep, skipTutorial } = useTutorial()
  const id = useId()
  const card = useRef<HTMLDivElement>(null)
  useExitAnimation(card, 'tour-card-leaves')
  // The height depends on the text and the width, so it is measured, not assumed. `onResize`
  // should keep its identity between renders, or the observer is set up anew each time; a state
  // setter does.
  useEffect(() => {
    // The card is always rendered, so the ref is set by the time the effect runs.
    const element = card.current!
    // The observer also reports once when it starts, which delivers the first height.
    // `offsetHeight` includes padding and border.
    const observer = new ResizeObserver(() => onResize(element.offsetHeight))
    observer.observe(element)
    return () => observer.disconnect()
  }, [onResize])

  return (
    <div
      ref={card}
      role="dialog"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
      className="tour-card fixed top-0 left-0 z-9999 grid gap-3 rounded-card border border-line bg-panel p-4 shadow-2xl"
      style={{ translate: `${place.left}px ${place.top}px`, width: place.width }}
    >
      <Progress current={currentStep} total={totalSteps} />
      <div>
        <h2 id={`${id}-title`} className="text-section">
          {step.title}
        </h2>
        <p
          id={`${id}-text`}
          // An open keyboard leaves room only for the practice. Screen readers still read the text.
          className={cx('mt-1 text-soft', isPractice(step) && '[@media(max-height:30rem)]:sr-only')}
        >
          {step.text}
        </p>
      </div>
      <div className="-mb-1 flex items-center gap-2">
        <Button look="plain" className="mr-auto px-2!" onClick={skipTutorial}>
          Saltar
        </Button>
        {currentStep > 0 && (
          <Button look="quiet" className="px-4!" onClick={prevStep}>
            Anterior
          </Button>
        )}
        <Forward step={step} />
      </div>
    </div>
  )
}
