/*
 * Leads a buyer through two steps, who they are and how they paid, with one form and one submit
 * action for both. The first submit only turns to the payment step; the second reads the proof and
 * runs the purchase. Entries start from the kept ones, are kept again when the buyer gives up or
 * leaves, and are forgotten once the request is sent. The purchase decides whether sending is
 * still possible, as numbers can be lost or the raffle can end meanwhile.
 */
import { useState } from 'react'
import { SignInOnTheSpot } from '@/accounts/SignInOnTheSpot'
import { useKeepOnLeaving } from '@/core/screens/useKeepOnLeaving'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import { Form } from '@/core/writes/Form'
import { type FormOf, useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { mayLeave } from '@/ui/overlays/unsavedWork'
import { readProof } from '../cards/pictures'
import type { Raffle } from '../records'
import { HalfWay, HeldUntil } from './billParts'
import { PaymentStep } from './PaymentStep'
import {
  type BuyerEntries,
  namesBuyer,
  namesPayment,
  NO_ENTRIES,
  purchaseFormOf,
} from './purchaseForm'
import type { KeptEntries } from './useKeptEntries'
import type { Purchase } from './usePurchase'

/** Tells the host of a prize raffle who the buyer is, and how they have paid. */
export function PrizeRequestDialog({
  isOpen,
  raffle,
  purchase,
  entries: kept,
}: {
  isOpen: boolean
  raffle: Raffle
  purchase: Purchase
  entries: KeptEntries
}) {
  // Kept apart from the form, so that going back to the first step loses nothing typed in either.
  const [isPaying, setIsPaying] = useState(false)
  const form = useForm({
    initial: kept.entries,
    dropsWork: true,
    async send(entries) {
      // The first step sends nothing: it returns false, so the form isn't taken as sent, and the
      // next submit finds isPaying true.
      if (!isPaying) {
        setIsPaying(true)
        return false
      }
      // The proof is optional. If reading it gives an error, the buyer is told and the request
      // still goes out, with whatever base64 the result holds.
      const proof = entries.proof && (await readProof(entries.proof))
      if (proof?.error) toast.error(proof.error)
      const isSent = await purchase.run(purchaseFormOf(entries, proof?.base64))
      // Forgotten only after success: a failed request leaves the kept entries in place.
      if (isSent) kept.forget()
      return isSent
    },
  })
  const { values, isSending } = form
  // Gives the numbers back but keeps what was typed, so the buyer needn't enter it again.
  const giveUp = () => {
    kept.keep(values)
    purchase.giveUp()
  }
  // The check of isOpen matters: a closed dialog must not overwrite the kept entries with its own
  // values.
  useKeepOnLeaving(() => isOpen && kept.keep(values))
  // True while the name is still the one from last time. The first check keeps two empty names
  // from counting as a match. Typing another name hides the offer to start anew.
  const isAsKept = kept.entries.name !== '' && values.name === kept.entries.name
  // Both are needed: one clears what is kept for later, the other what the fields show now.
  const startAnew = () => {
    kept.forget()
    form.set(NO_ENTRIES)
  }

  // A low balance blocks only "fires". With 5 missing, that method can't be sent, but cash can.
  const isShort = values.method === 'fires' && purchase.missing > 0
  // A promotion needs no payment details in the second step. The first step asks only for the
  // buyer's.
  const isComplete = isPaying
    ? raffle.prizeMeta?.isPromotion || (namesPayment(values) && !isShort)
    : namesBuyer(values)
  // Holds for both steps, so "Continuar" is disabled too once the raffle is over or no number is
  // left. It also silences the question on leaving, as there is nothing to send then.
  const canBeSent = !purchase.isTooLate && purchase.open.length > 0
  // Leaving after a payment asks first, also when a notice leads away: somebody else could take the
  // paid numbers.
  const isPaid = isOpen && !isSending && Boolean(purchaseFormOf(values).paymentReference)
  // "Atrás" only changes the step, while "Cancelar" first asks mayLeave and then gives the numbers
  // back. Closing the dialog calls giveUp directly.
  return (
    <Dialog
      isOpen={isOpen}
      title="Solicitar Números"
      note={isPaying ? 'Paso 2: Información de Pago' : 'Paso 1: Información Personal'}
      isBusy={isSending}
      onClose={giveUp}
    >
      <Form form={form} className="grid grid-cols-1 gap-4">
        <HalfWay {...{ raffle, purchase }} />
        <HeldUntil purchase={purchase} drawsAt={raffle.scheduledDrawAt} />
        {isPaying ? (
          <PaymentStep {...{ raffle, purchase, form }} />
        ) : (
          <BuyerStep form={form} onOther={isAsKept ? startAnew : undefined} />
        )}
      </Form>
      {isPaid && canBeSent && (
        <AskBeforeLeaving question="Falta enviar tu solicitud. ¿Salir y soltar tus números?" />
      )}
      <SignInOnTheSpot />
      <DialogActions>
        <Button
          look="quiet"
          disabled={isSending}
          onClick={() => (isPaying ? setIsPaying(false) : mayLeave() && giveUp())}
        >
          {isPaying ? 'Atrás' : 'Cancelar'}
        </Button>
        {/* The key gives each step a button of its own: a shared one turns grey on the next step
            and holds the focus. */}
        <Button key={String(isPaying)} {...form.submitButton} disabled={!isComplete || !canBeSent}>
          {!isPaying ? 'Continuar' : isSending ? 'Procesando...' : 'Enviar Solicitud'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}

/**
 * Fields are tied to the form by their key in BuyerEntries. The button for another person appears
 * only if onOther is given, which the dialog does while the name is as kept.
 */
const BuyerStep = ({
  form,
  onOther,
}: {
  form: FormOf<BuyerEntries>
  /** Clears the last buyer's name, phone and transfer, for those who enter numbers for many people. */
  onOther?: () => void
}) => (
  <>
    <div className="flex flex-wrap items-center justify-between gap-2">
      <h3 className="text-section">Información Personal</h3>
      {onOther && (
        <Button look="quiet" size="small" onClick={onOther}>
          Es otra persona
        </Button>
      )}
    </div>
    <TextField
      label="Nombre Completo *"
      placeholder="Juan Pérez"
      autoComplete="name"
      {...form.field('name')}
    />
    <TextField label="Cédula *" placeholder="V-12345678" {...form.field('document')} />
    <TextField
      label="Teléfono *"
      type="tel"
      placeholder="0414-1234567"
      autoComplete="tel"
      {...form.field('phone')}
    />
    <TextField
      label="Email (opcional)"
      type="email"
      placeholder="correo@ejemplo.com"
      autoComplete="email"
      {...form.field('email')}
    />
  </>
)
