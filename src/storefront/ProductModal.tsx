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
import { confirmedOf } from '@/options/whatOptionsAsk'
import type { CartLine, DocFormEntry } from '@/store/orders/cartRecords'
import type { CurrencySnapshot } from '@/store/orders/orderRecords'
import { hourWith } from '@/store/orders/schedule'
import { chosenLines, modifierGroups, priceOfLines } from '@/store/products/modifierSelection'
import { shownImageUrls } from '@/store/products/productImages'
import { passengersFor, tripOf } from '@/store/products/trips'
import type { Product, ProductModifier, Store, StoreKind } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dialog, DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { useCart } from './CartProvider'
import type { CartAddition } from './globalCart/cartLines'
import { additionsOf } from './product/additionsOf'
import { AddToCartBar } from './product/AddToCartBar'
import { DocumentsInProgress } from './product/DocumentsInProgress'
import { forgetEntered, keepEntered } from './product/entered'
import { ModifierSelector } from './product/ModifierSelector'
import { nextStepOf, type Step } from './product/nextStep'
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

/** Puts one line into the cart. False when it was refused, as for a visitor who must sign in. */
export type AddToCart = (choice: Omit<CartAddition, 'store'>) => boolean

export interface ProductModalProps {
  dialog: ProductDialog
  rates: CurrencySnapshot
  displayCurrencies?: string[]
  /** The dialog stays open after a product was added. */
  staysOpen?: boolean
  addToCart: AddToCart
  onShare?: (product: Product) => void
  /** For a screen without the store's calendar: leads to the page where an hour can be chosen. */
  onBookElsewhere?: (product: Product) => void
  /** The store whose page shows the product. Without it there are no forms, appointments or CVs. */
  store?: { id: WireId; slug: string; type?: StoreKind }
  /** The neighbour whose page shows the product. Listings of the market name their own. */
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
  const { product, modifiers, documents, offer, form } = shown
  const phone = product.store_contact_phone || seller?.contact_phone
  const email = product.store_contact_email || seller?.contact_email
  const { change } = dialog
  const { user } = useAuth()
  const navigate = useNavigate()
  const { cart, setCart } = useCart()
  // The line that is being corrected. Another tab may have ordered it: then a new line is made.
  const corrected = cart.find(({ signature }) => signature === shown.line)
  const [isBooking, setIsBooking] = useState(false)
  const own = useProductDocumentTemplates(product.id, { enabled: Boolean(store) })
  const shared = useStorefrontDocumentTemplates(store?.id)
  const templates = joinTemplates(own.data, shared.data)
  const plan = tripOf(product)
  const confirmed = confirmedOf(shown)

  const hasCalendar = store?.type === 'estetica'
  const openCalendar = hasCalendar
    ? () => setIsBooking(true)
    : onBookElsewhere && (() => onBookElsewhere(product))
  const stepWith = (answers: readonly DocFormEntry[], now?: number) =>
    nextStepOf(shown, {
      calendar: hasCalendar ? 'here' : onBookElsewhere && 'elsewhere',
      templates: store ? own.data && shared.data && templates : null,
      answers,
      isCorrection: corrected !== undefined,
      now,
    })
  const nextStep = stepWith(confirmed)
  const { step, most, lines, appointment, inProgress } = nextStep
  const { units } = priceOfLines(product, lines)
  const passengers = passengersFor(units, shown.passengers)
  const [named, setNamed] = useState(passengers)
  const setQuantity = (wanted: number) => {
    const quantity = Math.min(wanted, most ?? Infinity)
    // Passengers above the quantity keep their names, in case the quantity rises again.
    const everybody = [...passengers, ...named.slice(units)]
    setNamed(everybody)
    change({ quantity, passengers: passengersFor(quantity, everybody) })
  }
  // Whether options are counted one by one, such as adults and children.
  const isCounted = modifierGroups(product).some((group) => group.isCounted)
  const booking = plan && (
    <TripBooking
      {...{ passengers, most }}
      onSeats={isCounted ? undefined : setQuantity}
      onPassengers={(next) => change({ passengers: next })}
    />
  )

  const openForm = (templateId: WireId) => change({ form: { isOpen: true, templateId } })
  const closeForm = () => change({ form: { ...form, isOpen: false } })

  const add = (answers = confirmed) => {
    // A double tap adds the product only once: at its second press the dialog is closing.
    if (!dialog.product) return
    const first = stepWith(answers, Date.now()).step
    if (first) lead(first)
    else put(answers)
  }

  /** Leads to where the missing thing is given. */
  const lead = (to: Step) => {
    if (to.first === 'price') toast.error('Elige una opción: sin ella no tiene precio')
    else if (to.first === 'choice') toast.error('Selecciona al menos una variante')
    else if (to.first === 'cv') openCvBuilder(to.option)
    else if (to.first === 'hour') openCalendar?.()
    else if (to.first === 'answers' && to.template) openForm(to.template.id)
    else if (to.first === 'answers') {
      toast.error('No pudimos leer las preguntas de esta opción. Intenta de nuevo.')
      void Promise.all([own.refetch(), shared.refetch()])
    }
  }

  const put = (answers: readonly DocFormEntry[]) => {
    // `every` stops at the first refusal, so a visitor is asked to sign in only once, not for every variant.
    const isAdded = additionsOf(shown, nextStep, { passengers, answers }).every((addition, index) =>
      addToCart({
        ...addition,
        // The corrected line is replaced, so that its buyer doesn't pay for the same letter twice.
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
    // The line is saved with everything else that was changed meanwhile.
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
        {!isCounted && booking}
        <ModifierSelector
          {...{ product, templates }}
          documents={confirmed}
          hasAppointment={appointment !== null}
          selection={modifiers}
          onSelect={(next) => change({ modifiers: next })}
          most={most}
          onQuickAdd={
            nextStep.canAddAtOnce
              ? (next) => void addToCart({ product, ...chosenLines(product, next, 1)[0] })
              : undefined
          }
          onDocTrigger={openForm}
          onCalendarTrigger={product.has_calendar ? openCalendar : undefined}
          onCvTrigger={store && openCvBuilder}
        />
        {/* Below the counted options: above them, it moves them away under the finger. */}
        {isCounted && booking}
        {appointment && (
          <Notice
            tone="good"
            title={hourWith(formatDateTime(appointment.start_at), appointment.staff_name)}
          >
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
        {...{ product, offer, nextStep, ...price }}
        onQuantity={setQuantity}
        isBusy={
          step?.first === 'answers' && !step.template && (own.isFetching || shared.isFetching)
        }
        onAdd={() => add()}
      />
      {store && (
        <>
          <MountOnOpen isOpen={isBooking} onClose={() => setIsBooking(false)}>
            <AppointmentBookingModal
              // If the same option opened a form, the form comes first.
              isOpen={isBooking && !form.isOpen}
              onClose={() => setIsBooking(false)}
              held={shown.appointment}
              onConfirm={(hold) => {
                change({ appointment: hold })
                // The line gets the new hour at once, because the former one is given up already.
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
                // Kept at once: nothing is rendered any more in a page that is being left.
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
