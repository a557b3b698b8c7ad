/*
 * Runs the creation wizard: one form shared by five steps, a footer that moves between them, and
 * the final request. Submitting the form only checks the current step and turns the page; the
 * raffle is created by a click on the last button, after a check of the balance. Entries are kept
 * outside the component as they change, and forgotten once the raffle exists.
 */
import { useQuery } from '@tanstack/react-query'
import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { formatShortAmount } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { InsufficientFiresModal } from '@/core/money/InsufficientFiresModal'
import { toCents } from '@/core/numbers'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { ProgressBar } from '@/ui/ProgressBar'
import { raffleQueries } from '../queries'
import { BasicsStep } from './BasicsStep'
import { ConfirmStep } from './ConfirmStep'
import { creationCost, obstacleAt, requestOf } from './draft'
import { DrawStep } from './DrawStep'
import { forgetDraft, keepDraft, keepPhotos, readKeptDraft } from './keptDraft'
import { ModeStep } from './ModeStep'
import { useCreateRaffle } from './useCreateRaffle'
import { VisibilityStep } from './VisibilityStep'

/**
 * The order is the order of the pages. Each Step gets the same form and cost and takes what it
 * needs.
 */
const STEPS = [
  { title: 'Información Básica', Step: BasicsStep },
  { title: 'Modo de Rifa', Step: ModeStep },
  { title: 'Visibilidad de la Rifa', Step: VisibilityStep },
  { title: 'Modo de Victoria', Step: DrawStep },
  { title: 'Confirmar Rifa', Step: ConfirmStep },
]

/**
 * A new raffle in five steps. A closed wizard keeps its step and entries; after a reload it begins
 * at the first step, with the entries.
 */
export function CreateRaffleModal({
  onSuccess,
  ...control
}: DialogControl & { onSuccess?: (code: string) => void }) {
  const { fires } = useBalance()
  const settings = useQuery(raffleQueries.settings)
  const dialogs = useDialogPile<{ missingFires: number }>()
  // Counts from 1, as the note and the progress bar show it; the index into STEPS is one less.
  const [step, setStep] = useState(1)
  const heading = useRef<HTMLHeadingElement>(null)

  const turnTo = (next: number) => {
    // Flushed at once, so that the new step is already in the page when the heading is focused; a
    // normal update would be drawn only after the focus call.
    flushSync(() => setStep(next))
    // Focusing the heading also scrolls the new step to its top.
    heading.current?.focus()
  }

  // The function itself is passed, so the kept draft is read on the first render only.
  const [initial] = useState(readKeptDraft)
  const form = useForm({
    initial,
    dropsWork: true,
    // Checks just the step on view. The minimum matters for a submit on the last page, where step
    // 5 stays 5 instead of running past the list.
    send(draft) {
      const obstacle = obstacleAt(step, draft)
      if (obstacle) toast.error(obstacle)
      else turnTo(Math.min(step + 1, STEPS.length))
      // Nothing is saved before the last step.
      return false
    },
  })
  const { values } = form
  const { prizeImage, logo } = values
  const [isCreated, setIsCreated] = useState(false)
  // Once the raffle is created this must stop, or the render that follows would store the
  // forgotten draft again.
  useEffect(() => {
    if (!isCreated) keepDraft(values)
  }, [values, isCreated])
  // Apart from the other entries, so that photos are stored again when one of them changes and not
  // with each typed letter.
  useEffect(() => {
    if (!isCreated) keepPhotos({ prizeImage, logo })
  }, [prizeImage, logo, isCreated])
  const creation = useCreateRaffle(({ code }) => {
    // Set along with forgetting the draft: it closes both effects above.
    setIsCreated(true)
    forgetDraft()
    toast.success('¡Rifa creada exitosamente!')
    onSuccess?.(code)
    control.onClose()
  })

  const cost = creationCost(values, settings.data)
  const create = () => {
    // Compared in whole cents, so decimal remainders can't make a sufficient balance look short.
    // With a cost of 100 and 99.5 fires, 50 cents are missing, and the dialog is given 0.5.
    const missingCents = toCents(cost) - toCents(fires)
    // An exact balance is enough. The cost goes along with the request, as it stood when the
    // button was pressed.
    if (missingCents <= 0) return void creation.run(requestOf(values), cost)
    dialogs.open('missingFires', missingCents / 100)
    toast.error(`Necesitas ${formatShortAmount(cost)} fuegos para crear una rifa en modo premio`)
  }

  // The step stays between 1 and 5, since going back is offered only above 1 and going on is
  // capped, so an entry is there.
  const { title, Step } = STEPS[step - 1]!
  return (
    <Dialog
      {...control}
      title="Crear Nueva Rifa"
      note={`Paso ${step} de ${STEPS.length}`}
      width="wide"
    >
      <ProgressBar label="Pasos" percent={(step * 100) / STEPS.length} />
      <Form form={form} isClosed={creation.isClosed} className="grid grid-cols-1 gap-4 pt-2">
        <h3 ref={heading} tabIndex={-1} className="scroll-mt-20 text-section outline-none">
          {title}
        </h3>
        <Step form={form} cost={cost} />
      </Form>
      <DialogFooter className="grid gap-3">
        <OpenOutcome of={creation}>{(name) => `La creación de la rifa "${name}".`}</OpenOutcome>
        <div className="flex gap-3 *:flex-1">
          {step > 1 && (
            <Button look="quiet" onClick={() => turnTo(step - 1)}>
              Anterior
            </Button>
          )}
          {step < STEPS.length ? (
            <Button key="next" type="submit" form={form.id}>
              Siguiente
            </Button>
          ) : (
            <Button
              isBusy={creation.isRunning}
              disabled={creation.open !== undefined}
              onClick={create}
            >
              {creation.isRunning ? 'Creando...' : 'Crear Rifa'}
            </Button>
          )}
        </div>
      </DialogFooter>
      <PiledDialog of={dialogs} name="missingFires">
        {(dialog, missing) => <InsufficientFiresModal {...dialog} missingFires={missing} />}
      </PiledDialog>
    </Dialog>
  )
}
