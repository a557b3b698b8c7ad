import { Share2 } from 'lucide-react'
import { useState } from 'react'
import { useNavigate } from 'react-router'
import { SellerContact } from '@/chat/SellerContact'
import { hourInVenezuela } from '@/core/dates/venezuela'
import { formatDateTime } from '@/core/format'
import { paths } from '@/core/links/paths'
import { lazyPart } from '@/core/screens/lazyPart'
import { MountOnOpen } from '@/core/screens/MountOnOpen'
import { useAuth } from '@/core/session/session'
import { sameId, type WireId } from '@/core/wire'
import { useProductDocumentTemplates, useStorefrontDocumentTemplates } from '@/documents/queries'
import { joinTemplates } from '@/documents/triggers'
import { type Missing, onePressOf, whatIsMissing } from '@/options/whatIsMissing'
import { answersFor, asksForAppointment, confirmedOf } from '@/options/whatOptionsAsk'
import type { CartLine, DocFormEntry } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import {
  type ChosenLine,
  chosenLines,
  isGivenAway,
  modifierGroups,
} from '@/store/products/modifierSelection'
import { shownImageUrls } from '@/store/products/productImages'
import { bookingOf, passengersFor, tripOf } from '@/store/products/trips'
import type { Product, ProductModifier, Store, StoreKind } from '@/store/records'
import { soldOutWord } from '@/store/stock/stock'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog, DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { useCart } from './CartProvider'
import { type CartAddition, hasLapsed } from './globalCart/cartLines'
import { AddToCartBar } from './product/AddToCartBar'
import { DocumentsInProgress } from './product/DocumentsInProgress'
import { forgetEntered, keepEntered } from './product/entered'
import { ModifierSelector } from './product/ModifierSelector'
import { ProductGallery } from './product/ProductGallery'
import { ProductLinks } from './product/ProductLinks'
import { TripBooking, TripDetails } from './product/TripDetails'
import type { ProductDialog, ShownProduct } from './useProductDialog'

const AppointmentBookingModal = lazyPart(() =>
  import('@/options/AppointmentBookingModal').then((m) => m.AppointmentBookingModal),
)
const StorefrontDocFormModal = lazyPart(() =>
  import('@/options/StorefrontDocFormModal').then((m) => m.StorefrontDocFormModal),
)

/** Puts one line into the cart; false when it was refused, as for a visitor who must sign in. */
export type AddToCart = (choice: Omit<CartAddition, 'store'>) => boolean

export interface ProductModalProps {
  dialog: ProductDialog
  rates: CurrencySnapshot
  displayCurrencies?: string[]
  /** An add doesn't close it. */
  staysOpen?: boolean
  addToCart: AddToCart
  onShare?: (product: Product) => void
  /** For a screen without the store's calendar: leads to where an appointment can be chosen. */
  onBookElsewhere?: (product: Product) => void
  /** The store whose page shows the product; without it there are no forms, bookings or CVs. */
  store?: { id: WireId; slug: string; type?: StoreKind }
  /** The neighbour whose page shows it; listings of the market name their own. */
  seller?: Store
}

/** A product with everything that can be chosen of it, and the way into the cart. */
export function ProductModal(props: ProductModalProps) {
  const { product, shown, close } = props.dialog
  return (
    <Dialog
      isOpen={product !== null}
      title={shown?.product.name}
      note={shown?.product.category_name}
      width="columns"
      ignoresBackdrop
      onClose={close}
    >
      {shown && <ProductDetails key={shown.product.id} {...props} shown={shown} />}
    </Dialog>
  )
}

function ProductDetails({
  shown,
  dialog,
  staysOpen,
  addToCart,
  onShare,
  onBookElsewhere,
  store,
  seller,
  ...price
}: ProductModalProps & { shown: ShownProduct }) {
  const { product, modifiers, documents, passengers, offer, form } = shown
  const phone = product.store_contact_phone || seller?.contact_phone
  const email = product.store_contact_email || seller?.contact_email
  const { change } = dialog
  const { user } = useAuth()
  const navigate = useNavigate()
  const { cart, setCart } = useCart()
  // Gone once it was ordered, as in another tab: what is corrected then makes a new one.
  const corrected = cart.find(({ signature }) => signature === shown.line)
  // Its page doesn't list it any more, but a link still opens it.
  const soldOut = corrected ? null : soldOutWord(product)
  const [isBooking, setIsBooking] = useState(false)
  const own = useProductDocumentTemplates(product.id, { enabled: Boolean(store) })
  const shared = useStorefrontDocumentTemplates(store?.id)
  const templates = joinTemplates(own.data, shared.data)

  const hasCalendar = store?.type === 'estetica'
  const openCalendar = hasCalendar
    ? () => setIsBooking(true)
    : onBookElsewhere && (() => onBookElsewhere(product))
  const asksForHour =
    openCalendar !== undefined &&
    chosenLines(product, modifiers, 1).some((line) => asksForAppointment(product, line.modifiers))
  const isBookedElsewhere = asksForHour && !hasCalendar
  // Who then chooses to come without one takes up nobody's hour.
  const appointment = asksForHour ? shown.appointment : null

  const plan = tripOf(product)
  // An hour is held for one: whoever comes along needs their own.
  const most = asksForHour ? 1 : offer?.quantity
  const quantity = Math.min(shown.quantity, most ?? Infinity)
  const lines = chosenLines(product, modifiers, quantity)
  const confirmed = confirmedOf(shown)
  const missingWith = (answers: readonly DocFormEntry[], hasHour: boolean) =>
    whatIsMissing(product, store ? lines : lines.map((line) => ({ ...line, modifiers: [] })), {
      templates: own.data && shared.data && templates,
      answers,
      hasHour: hasHour || !asksForHour,
    })
  const missing = missingWith(confirmed, appointment !== null)
  const isUnread = missing?.first === 'answers' && !missing.template
  const inProgress = answersFor(store ? lines.flatMap((line) => line.modifiers) : [], documents)

  // Nothing else must be chosen or given, and no price or seat is for so many only.
  const isPlain =
    onePressOf(product).asked === null &&
    !(missing || inProgress.length > 0 || asksForHour || corrected || plan || offer || soldOut)

  const setQuantity = (wanted: number) => {
    const next = Math.min(wanted, most ?? Infinity)
    change({ quantity: next, passengers: passengersFor(next, passengers) })
  }
  const openForm = (templateId: WireId) => change({ form: { isOpen: true, templateId } })
  const closeForm = () => change({ form: { ...form, isOpen: false } })

  const add = (answers = confirmed) => {
    if (isBookedElsewhere) return openCalendar()
    // The second press of a double tap finds the dialog leaving.
    if (!dialog.product) return
    // A hold may run out while the dialog stands open. That of a line that is corrected is the
    // checkout's to judge: its buyer must not lose what they have just written.
    const isHeld = appointment && (corrected || !hasLapsed(appointment, Date.now()))
    if (isGivenAway(product, lines)) {
      return void toast.error('Elige una opción: sin ella no tiene precio')
    }
    const next = missingWith(answers, Boolean(isHeld))
    if (next) lead(next)
    else put(answers)
  }

  /** To where the missing thing is given. */
  const lead = (next: Missing) => {
    if (next.first === 'choice') toast.error('Selecciona al menos una variante')
    else if (next.first === 'cv') openCvBuilder(next.option)
    else if (next.first === 'hour') openCalendar?.()
    else if (next.template) openForm(next.template.id)
    else {
      toast.error('No pudimos leer las preguntas de esta opción. Intenta de nuevo.')
      void Promise.all([own.refetch(), shared.refetch()])
    }
  }

  const put = (answers: readonly DocFormEntry[]) => {
    const extraOf = ({ quantity: units }: ChosenLine) =>
      (plan || offer) && {
        travel_booking: plan ? bookingOf(plan, passengers) : undefined,
        // Each of several lines keeps to its own units, or together they would outgrow the offer.
        ogt: offer ? { ...offer, ...(lines.length > 1 && { quantity: units }) } : undefined,
      }
    // A visitor who is refused is asked to sign in once, not for every variant.
    const isAdded = lines.every((line, index) =>
      addToCart({
        product,
        ...line,
        docForms: answersFor(line.modifiers, answers),
        appointment,
        extra: extraOf(line),
        // Nobody pays for the same letter twice.
        replaces: index === 0 ? corrected?.signature : undefined,
        notice: corrected && `Actualizado: ${product.name}`,
      }),
    )
    if (isAdded && !corrected) forgetEntered(product.id)
    if (isAdded && user && !staysOpen) dialog.close()
  }

  const answer = (entry: DocFormEntry) => {
    const isOther = ({ template_id }: DocFormEntry) => !sameId(template_id, entry.template_id)
    change({ documents: [...documents.filter(isOther), entry] })
    // With all else that was changed meanwhile.
    if (corrected) add([...confirmed.filter(isOther), entry])
  }

  const openCvBuilder = (option: ProductModifier) => {
    const target = paths.cvForProduct({
      product_id: String(product.id),
      modifier_id: String(option.id),
      modifier_group: option.group_name ?? undefined,
      from_store: store?.slug,
    })
    void navigate(user ? target : paths.login(target))
  }

  return (
    <>
      <DialogColumns
        aside={<ProductGallery name={product.name} pictures={shownImageUrls(product)} />}
      >
        <p className="wrap-anywhere whitespace-pre-line text-soft">
          {product.description || 'Sin descripción detallada.'}
        </p>
        {plan && <TripDetails plan={plan} />}
        {plan && (
          <TripBooking
            {...{ passengers, most }}
            onSeats={setQuantity}
            onPassengers={(next) => change({ passengers: next })}
          />
        )}
        <ModifierSelector
          {...{ product, templates }}
          documents={confirmed}
          hasAppointment={appointment !== null}
          selection={modifiers}
          onSelect={(next) => change({ modifiers: next })}
          most={most}
          onQuickAdd={
            isPlain
              ? (next) => void addToCart({ product, ...chosenLines(product, next, 1)[0] })
              : undefined
          }
          onDocTrigger={openForm}
          onCalendarTrigger={product.has_calendar ? openCalendar : undefined}
          onCvTrigger={store && openCvBuilder}
        />
        {appointment && (
          <Notice tone="good" title={formatDateTime(appointment.start_at)}>
            <p className="empty:hidden">{hourInVenezuela(appointment.start_at)}</p>
            Horario reservado temporalmente. Confirma el pedido para completar la cita.
          </Notice>
        )}
        {inProgress.length > 0 && <DocumentsInProgress documents={inProgress} onEdit={openForm} />}
        {(phone || email) && (
          <SellerContact
            name={product.store_name ?? seller?.name}
            place={product.store_location ?? seller?.location?.label}
            {...{ phone, email }}
          />
        )}
        <ProductLinks links={product.links ?? []} />
        <Button look="quiet" icon={<Share2 />} onClick={() => onShare?.(product)}>
          Compartir link de este producto
        </Button>
      </DialogColumns>
      <AddToCartBar
        {...{ product, lines, quantity, most, offer, ...price }}
        isCounted={modifierGroups(product).some(({ isCounted }) => isCounted)}
        hasDocument={inProgress.length > 0 || ['answers', 'cv'].includes(missing?.first ?? '')}
        onQuantity={setQuantity}
        soldOut={soldOut}
        label={
          corrected ? 'Guardar cambios' : isBookedElsewhere ? 'Reservar en la tienda' : undefined
        }
        isBusy={isUnread && (own.isFetching || shared.isFetching)}
        onAdd={() => add()}
      />
      {store && (
        <>
          <MountOnOpen isOpen={isBooking} onClose={() => setIsBooking(false)}>
            <AppointmentBookingModal
              // A form that the same option opened comes first.
              isOpen={isBooking && !form.isOpen}
              onClose={() => setIsBooking(false)}
              held={shown.appointment}
              onConfirm={(hold) => {
                change({ appointment: hold })
                // The former hour is given up already, whether or not the rest is saved.
                const renewed = (line: CartLine) =>
                  line === corrected ? { ...line, appointment: hold } : line
                if (corrected) setCart((now) => now.map(renewed))
                setIsBooking(false)
              }}
              product={product}
              storeId={store.id}
            />
          </MountOnOpen>
          <MountOnOpen
            isOpen={form.isOpen && !own.isLoading && !shared.isLoading}
            onClose={closeForm}
          >
            <StorefrontDocFormModal
              shown={shown}
              templates={templates}
              onClose={closeForm}
              onLeave={(typed) => {
                // At once: in a page that goes nothing is drawn any more.
                keepEntered({ ...shown, typed })
                change({ typed })
              }}
              onAnswer={answer}
            />
          </MountOnOpen>
        </>
      )}
    </>
  )
}
