/*
 * Turns the choices for one product into priced cart lines. The selection, quantity, answers and
 * reserved hour are state; lines, prices and warnings are worked out from them at each render.
 * Pressing an option can open a calendar or a form on a pile over the dialog, and what these hand
 * back goes into the same state. The add button goes through its checks in order and stops at the
 * first that fails, so lines reach onAdd only when all have passed. Typed answers are also kept
 * outside the component, under a name made of sale and product, and are read back when it mounts.
 */
import { useState } from 'react'
import { formatAmount, formatDateTime } from '@/core/format'
import { like, asNumber, or, record } from '@/core/kept'
import { positive } from '@/core/numbers'
import { type DialogControl, PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { lazyPart } from '@/core/screens/lazyPart'
import { sameId, type WireId } from '@/core/wire'
import { AskBeforeLeaving } from '@/core/writes/AskBeforeLeaving'
import {
  A_VISIT_MS,
  keepInHiddenPage,
  useKeptWork,
  useWorkFromBefore,
} from '@/core/writes/useKeptWork'
import { optionText } from '@/options/optionText'
import type { AnsweredProduct } from '@/options/StorefrontDocFormModal'
import { keepUnusedHold } from '@/options/unusedHold'
import {
  answersFor,
  askedBy,
  asksForAppointment,
  confirmedOf,
  mayAskForAnswers,
  unansweredOf,
} from '@/options/whatOptionsAsk'
import { useKnownRates } from '@/store/money/useRates'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import { keptForms } from '@/store/orders/keptGoods'
import type { BookedHour } from '@/store/orders/orderRecords'
import { hourWith } from '@/store/orders/schedule'
import {
  chosenLines,
  defaultModifierSelection,
  isFreeWithoutExtras,
  isGivenAway,
  modifierGroups,
  type ModifierSelection,
  priceOfLines,
  stillOffered,
} from '@/store/products/modifierSelection'
import { basePriceUsd } from '@/store/products/prices'
import type { Product, ProductModifier, Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Stepper } from '@/ui/fields/Stepper'
import { Dialog, DialogFooter } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { type Cart, lineOf, mostUnitsOf } from '../sale/cart'
import { spokenPrice } from '../sale/spokenPrice'
import { forgetUnusedHoldsOf } from '../sale/unusedHolds'
import { OptionGroup } from './OptionGroup'
import { useTillTemplates } from './tillTemplates'

/**
 * The import runs inside a function, so the calendar's code is requested separately from this
 * dialog's. The module has a named export, which the then step picks out.
 */
const PosAppointmentModal = lazyPart(() =>
  import('@/options/AppointmentBookingModal').then((m) => m.AppointmentBookingModal),
)
const PosDocFormModal = lazyPart(() =>
  import('@/options/StorefrontDocFormModal').then((m) => m.StorefrontDocFormModal),
)

/**
 * Asked just before adding. If the cashier declines, the dialog stays open with everything as it
 * was.
 */
const FREE_QUESTION = 'Sin opción cuesta $0,00. ¿Agregarlo así?'

/** Whether staff earn a share of the services that they give. Only the reserved hour says who gives one. */
function staffEarns({ settings }: Store): boolean {
  // Merges the usual rate with those by role and by user, so one positive rate anywhere is enough:
  // a usual rate of 0 with one user at 10 gives true. Missing settings fall back to an empty
  // object, and spreading an absent by_role or by_user adds nothing.
  const { default: usual, by_role, by_user } = settings?.seller_commissions ?? {}
  return Object.values({ usual, ...by_role, ...by_user }).some(positive)
}

/** Kept with their options: the dedication of a chocolate cake must not be sold with the usual cake. */
type Answers = Pick<AnsweredProduct, 'documents' | 'typed'> & {
  selection: ModifierSelection
  quantity: number
}

/**
 * Describes the stored answers for reading them back. A stored value without a usable quantity
 * counts as 1.
 */
export const keptAnswers = record<Answers>({
  documents: keptForms,
  typed: like({}),
  selection: like({}),
  quantity: or(asNumber, 1),
})

/**
 * Looks two levels deep, at the answers within each form. A form that was opened but left blank,
 * like { 7: { name: '' } }, doesn't count; { 7: { name: 'Ana' } } does.
 */
const holdsText = (typed: Answers['typed']) =>
  Object.values(typed).some((answers) => Object.values(answers).some(Boolean))

interface PosModifierDialogProps extends DialogControl {
  product: Product
  store: Store
  /** The answers belong to this sale: the next customer gets an empty form. */
  saleKey: string
  /** The hour that the corrected invoice has booked for it. */
  booked?: BookedHour
  onAdd: (lines: Cart) => void
}

/** A product's options, variants, forms and appointment, on the way into the cart. */
export function PosModifierDialog({
  product,
  store,
  saleKey,
  booked,
  onAdd,
  ...control
}: PosModifierDialogProps) {
  const rates = useKnownRates()
  // The forms are requested only if some option of the product may ask for answers, so a plain
  // product causes no reading.
  const { templates, isUnread, readAgain } = useTillTemplates(store.id, {
    enabled: mayAskForAnswers(product.modifiers ?? []),
  })
  const steps = useDialogPile<{ form: WireId; calendar: void }>()
  // The product id keeps two products of the same sale from filling in each other's forms.
  const workName = `answers:${saleKey}:${product.id}`
  const before = useWorkFromBefore(workName, keptAnswers, A_VISIT_MS)
  // A kept selection is used only as far as stillOffered accepts it for today's product; otherwise
  // the product's default applies. The function form runs this once, at mounting, so a later
  // change of the product doesn't reset what was chosen.
  const [selection, setSelection] = useState(
    () =>
      stillOffered(product, before?.selection) ??
      defaultModifierSelection(product, { countsFirstVariant: false }),
  )
  const [quantity, setQuantity] = useState(before?.quantity ?? 1)
  // Holds one entry for each form: onAnswer below drops the earlier entry of the open form before
  // it appends the new one, so a correction replaces and doesn't double.
  const [documents, setDocuments] = useState(before?.documents ?? [])
  const [typed, setTyped] = useState(before?.typed ?? {})
  // Depends on isOpen too, so closing the dialog, also after adding, passes null to useKeptWork.
  // Options alone aren't kept: without typed text there is nothing to lose that a few taps don't
  // bring back.
  const hasAnswers = control.isOpen && holdsText(typed)
  useKeptWork<Answers>(workName, hasAnswers ? { documents, typed, selection, quantity } : null)
  // Unlike the answers, the hour isn't part of the kept work, so it starts empty at each mounting.
  const [held, setHeld] = useState<AppointmentHold | null>(null)

  const groups = modifierGroups(product)
  // A customer who chooses to come without an appointment holds no hour.
  const asksForHour = chosenLines(product, selection, 1).some((line) =>
    asksForAppointment(product, line.modifiers),
  )
  // The held hour is set aside, not dropped, when the chosen options stop asking for one. Choosing
  // such an option again brings it back.
  const appointment = asksForHour ? held : null
  const most = mostUnitsOf(appointment)
  // Limits what is shown and sold but leaves the quantity state alone. With a quantity of 3 and a
  // most of 1, count is 1, and it returns to 3 once the limit is gone. The lines for asksForHour
  // are made with 1 unit because count itself depends on the appointment.
  const count = Math.min(quantity, most)
  const lines = chosenLines(product, selection, count)
  const { units, totalUsd, unitUsd } = priceOfLines(product, lines)
  const options = lines.flatMap(({ modifiers }) => modifiers)
  const confirmed = confirmedOf({ documents, typed })

  // All three must hold: the option asks for a calendar, the store is of type estetica and the
  // product has a calendar. Elsewhere an option can ask for an hour without a calendar opening
  // here.
  const opensCalendar = (option: ProductModifier) =>
    askedBy(option, templates).isCalendar &&
    store.store_type === 'estetica' &&
    Boolean(product.has_calendar)
  const hourOption = options.find(opensCalendar)

  // An option may ask for both. Then the calendar is opened first and the form after it.
  const openWhatItAsks = (option: ProductModifier) => {
    const { template } = askedBy(option, templates)
    if (opensCalendar(option)) steps.open('calendar')
    if (template) steps.open('form', template.id)
  }
  const add = () => {
    // A double tap adds the product only once: at its second press the dialog is closing.
    if (!control.isOpen) return
    if (lines.length === 0) return void toast.error('Selecciona al menos una variante')
    if (isGivenAway(product, lines))
      return void toast.error('Elige una opción: sin ella no tiene precio')
    // Looks at the chosen options only, so unread forms don't block a choice that asks nothing.
    // The reading is started again at once, and the cashier presses the button anew.
    if (isUnread && mayAskForAnswers(options)) {
      toast.error('No pudimos leer las preguntas de esta opción. Intenta de nuevo.')
      return readAgain()
    }
    const forms = unansweredOf(options, templates, confirmed).flatMap(
      ({ template }) => template ?? [],
    )
    // Opens one form at a time. With two unanswered forms, the first press opens the first, and
    // the next press after answering it opens the second.
    if (forms[0]) return steps.open('form', forms[0].id)
    // A price of 0 is asked about: a check-up may be free, or its cleaning was forgotten.
    if (isFreeWithoutExtras(product, lines) && !window.confirm(FREE_QUESTION)) return
    const added = lines.map((line) => {
      // Each line takes only the answers that its own options ask for, since one selection can
      // give several lines.
      const doc_forms = answersFor(line.modifiers, confirmed)
      return lineOf(product, { ...line, doc_forms, appointment })
    })
    onAdd(added)
    forgetUnusedHoldsOf(added)
    control.onClose()
  }

  return (
    <Dialog
      {...control}
      title={product.name}
      note="Configura los extras y completa los datos necesarios antes de agregar al carrito."
    >
      {hasAnswers && <AskBeforeLeaving />}
      <div className="grid gap-5">
        {groups.map((group) => (
          <OptionGroup
            key={group.name}
            {...{ group, selection }}
            onSelect={setSelection}
            onPress={openWhatItAsks}
          />
        ))}
        {appointment && (
          <Notice
            tone="good"
            title={hourWith(formatDateTime(appointment.start_at), appointment.staff_name)}
          >
            Horario reservado temporalmente. Confirma el pedido para completar la cita.
          </Notice>
        )}
        {/* The option comes chosen, so it looks as if an hour was reserved. A customer who
            is already there needs none. */}
        {hourOption && !appointment && (
          <Notice tone="warning" title="Sin hora reservada">
            Para reservarla, toca «{optionText(hourOption)}».
            {staffEarns(store) && ' Sin ella, la comisión es de quien cobra.'}
          </Notice>
        )}
        {answersFor(options, confirmed).map(({ template_id, template_name }) => (
          <Notice key={template_id} tone="good" title={template_name}>
            Datos completados.
          </Notice>
        ))}
      </div>
      <DialogFooter className="grid gap-3">
        <div className="flex items-center justify-between gap-3">
          {groups.some(({ isCounted }) => isCounted) ? (
            <p className="text-note text-soft">
              Total unidades <b className="block text-section text-ink">{units}</b>
            </p>
          ) : (
            <Stepper
              label="Cantidad"
              count={count}
              min={1}
              max={most}
              onStep={(by) => setQuantity(count + by)}
            />
          )}
          <p className="text-right text-note text-soft">
            <b className="block text-title text-ink">{spokenPrice(totalUsd, rates)}</b>≈{' '}
            {formatAmount(totalUsd)} USD (
            {formatAmount(units > 0 ? unitUsd : basePriceUsd(product))} USD c/u)
          </p>
        </div>
        <Button data-first-focus onClick={add}>
          Agregar al carrito
        </Button>
      </DialogFooter>
      <PiledDialog of={steps} name="calendar">
        {(calendar) => (
          <PosAppointmentModal
            {...calendar}
            product={product}
            storeId={store.id}
            held={
              held ??
              (booked
                ? {
                    hold_id: String(booked.id),
                    start_at: booked.start_at,
                    staff_name: booked.staff_name ?? undefined,
                  }
                : null)
            }
            staffFailure="No se pudo obtener staff disponible"
            onConfirm={(taken) => {
              // A hold counts as moved when the corrected invoice had already booked an hour. It
              // replaces that booked hour as what the calendar shows from now on, because held
              // comes before booked above.
              const hold = { ...taken, isMoved: booked !== undefined }
              setHeld(hold)
              keepUnusedHold(hold)
              calendar.onClose()
            }}
          />
        )}
      </PiledDialog>
      <PiledDialog of={steps} name="form">
        {({ isOpen, onClose }, templateId) => (
          <PosDocFormModal
            {...{ templates, onClose }}
            shown={{ product, documents, typed, form: { isOpen, templateId } }}
            onLeave={(answers) => {
              // Stores the new answers directly, because typed still has its old value here and
              // useKeptWork sees the new one only at the next render.
              keepInHiddenPage<Answers>(workName, {
                documents,
                typed: answers,
                selection,
                quantity,
              })
              setTyped(answers)
            }}
            onAnswer={(entry) =>
              setDocuments([
                ...documents.filter(({ template_id }) => !sameId(template_id, templateId)),
                entry,
              ])
            }
          />
        )}
      </PiledDialog>
    </Dialog>
  )
}
