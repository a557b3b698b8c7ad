/*
 * Asks whether the user wants a tour and passes the answer to the callbacks of the prompt. Either
 * button also removes the prompt from the tutorial context, after which `TourLayer` can draw a
 * step.
 */
import { useId } from 'react'
import { Button } from '@/ui/Button'
import { type TutorialPrompt, useTutorial } from '../TutorialProvider'

/** Offers a tour before it starts. */
export function TourPrompt({ prompt }: { prompt: TutorialPrompt }) {
  const { hideTutorialPrompt } = useTutorial()
  const id = useId()
  // Builds the click handler for one answer. The callback runs first and the prompt closes after
  // it; without a callback it just closes. If `onAccept` starts a tour, the prompt is already
  // cleared by then, and clearing it again changes nothing.
  const answer = (tell: (() => void) | undefined) => () => {
    tell?.()
    hideTutorialPrompt()
  }
  return (
    <div className="tour-fade fixed inset-0 z-10000 grid place-items-center p-4">
      <div
        role="alertdialog"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-message`}
        className="grid w-full max-w-80 gap-4 rounded-card border border-line bg-panel p-5 shadow-2xl"
      >
        <div>
          <h2 id={`${id}-title`} className="text-section">
            {prompt.title}
          </h2>
          <p id={`${id}-message`} className="mt-1 text-soft">
            {prompt.message}
          </p>
        </div>
        <div className="grid gap-2">
          {/* oxlint-disable-next-line jsx-a11y/no-autofocus -- the prompt waits for an answer */}
          <Button autoFocus onClick={answer(prompt.onAccept)}>
            Si, mostrar tutorial
          </Button>
          <Button look="quiet" onClick={answer(prompt.onDecline)}>
            Ahora no
          </Button>
        </div>
      </div>
    </div>
  )
}
