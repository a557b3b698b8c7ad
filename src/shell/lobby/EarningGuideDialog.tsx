/*
 * Shows the guide one step at a time inside a wide dialog. The entries of GUIDE_STEPS drive the
 * dots, the text, the counter and the buttons, while one index says which entry is in view. Dots
 * jump to a step, the buttons move by one, and the last step's button closes the dialog.
 */
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { GUIDE_STEPS } from './guideSteps'

/**
 * Taken from the list, so that a step more or less moves the end by itself: four entries give 3.
 */
const LAST = GUIDE_STEPS.length - 1

/** A component of its own, so that each opening begins at the first step. */
function Steps({ onDone }: { onDone: () => void }) {
  const [step, setStep] = useState(0)
  // The index stays within the list: it starts at 0, a dot sets the index of an entry, Atrás is
  // disabled at 0, and the other button calls onDone at LAST instead of adding one.
  const { title, text, tile } = GUIDE_STEPS[step]!
  // With the step as its key, the panel is built anew for each step, and only a new element plays
  // the "starting:" styles. Without the key, the text would change without sliding in.
  return (
    <>
      <p className="text-soft">Recarga fuegos, juega para ganar y retira tu premio.</p>
      <div className="-mx-2 flex">
        {GUIDE_STEPS.map((known, index) => (
          <button
            key={known.title}
            type="button"
            aria-label={known.title}
            aria-current={index === step ? 'step' : undefined}
            onClick={() => setStep(index)}
            className="grid h-11 min-w-11 place-items-center"
          >
            <span
              className={cx(
                'h-2 rounded-full transition-[width,background-color] duration-200',
                index === step ? 'w-7 bg-accent' : 'w-2 bg-faint',
              )}
            />
          </button>
        ))}
      </div>
      <div
        key={step}
        className="grid gap-4 transition-[translate,opacity] duration-250 ease-out sm:min-h-64 sm:grid-cols-2 sm:content-start starting:translate-x-10 starting:opacity-0"
      >
        <div className="grid content-start gap-3">
          <h3 className="text-section">{title}</h3>
          {text}
        </div>
        {tile}
      </div>
      <DialogActions>
        <Button look="quiet" disabled={step === 0} onClick={() => setStep(step - 1)}>
          Atrás
        </Button>
        <span className="self-center text-center text-note text-soft">
          Paso {step + 1} de {GUIDE_STEPS.length}
        </span>
        <Button onClick={() => (step === LAST ? onDone() : setStep(step + 1))}>
          {step === LAST ? '¡Listo!' : 'Siguiente'}
        </Button>
      </DialogActions>
    </>
  )
}

/** Explains in four steps how money comes in, grows and goes out. */
export function EarningGuideDialog({ isOpen, onClose }: { isOpen: boolean; onClose: () => void }) {
  return (
    <Dialog isOpen={isOpen} title="Cómo ganar dinero con TarvoQOR" width="wide" onClose={onClose}>
      <Steps onDone={onClose} />
    </Dialog>
  )
}
