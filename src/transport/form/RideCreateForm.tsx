/*
 * Lays out the form in which a ride is scheduled, located, priced and ordered. The state lives in
 * useRideForm, whose single ride object is handed to the parts below; they keep none of their own.
 * Choosing places leads to a quote, and the quote in turn brings up the price card and the button
 * that creates the ride. Dialogs are opened by name with a value, such as the end of the ride they
 * are for, and write their result back through that end's place.
 */
import { useEffect, useEffectEvent } from 'react'
import { hourInVenezuela, isAbroad } from '@/core/dates/venezuela'
import { formatFires } from '@/core/format'
import { InsufficientFiresModal } from '@/core/money/InsufficientFiresModal'
import { PiledDialog } from '@/core/screens/dialogPile'
import { ClosableFields, Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { cx } from '@/ui/cx'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { Spinner } from '@/ui/Spinner'
import { SavedLocationsModal } from '../places/SavedLocationsModal'
import { haversineKm } from '../points'
import { ENDS } from './ends'
import { MapPointPicker } from './MapPointPicker'
import { PlaceField } from './PlaceField'
import { QuoteCard } from './QuoteCard'
import { figuresOf } from './quotes'
import { RouteMap } from './RouteMap'
import { departureOf } from './schedule'
import { type RideForm, type RideFormOptions, useRideForm } from './useRideForm'

export interface RideCreateFormProps extends RideFormOptions {
  /** Null if the surrounding page has a heading for it. */
  title?: string | null
  /**
   * Only narrows the gaps between the rows.
   */
  compact?: boolean
  /**
   * Gets true once a quote is held, and false when it is gone or the form unmounts. A form that
   * never had a quote doesn't call it.
   */
  onQuoteActiveChange?: (holdsQuote: boolean) => void
}

/** The form for a ride: two places, their price, one button. */
export function RideCreateForm({
  title = 'Crear traslado de persona',
  compact = false,
  onQuoteActiveChange,
  ...options
}: RideCreateFormProps) {
  const ride = useRideForm(options)
  const { from, to, form, dialogs } = ride
  const { quote } = ride.pricing

  // A boolean, so that one quote replacing another doesn't run the effect again and report false
  // and true in between.
  const holdsQuote = quote !== null
  // Reads the newest callback without being a dependency: a parent may pass a new function on each
  // render without triggering reports.
  const report = useEffectEvent((holds: boolean) => onQuoteActiveChange?.(holds))
  useEffect(() => {
    if (!holdsQuote) return
    report(true)
    // The cleanup covers both ways a quote ends, by being dropped and by the form unmounting.
    return () => report(false)
  }, [holdsQuote])

  const rows = cx('grid grid-cols-1', compact ? 'gap-3' : 'gap-4')
  return (
    <div className="@container">
      <Form form={form} label={title ?? 'Solicitar transporte'} className={rows}>
        {title && <h3 className="text-section">{title}</h3>}
        <PositionNotes {...ride.position} />
        <ClosableFields isClosed={ride.creation.isClosed}>
          <Schedule form={form} />
          <div className={cx(rows, '@2xl:grid-cols-2')}>
            {[from, to].map((place) => (
              <PlaceField
                key={place.end}
                place={place}
                other={place === from ? to : from}
                isPriced={holdsQuote}
                onOpenSaved={() => dialogs.open('saved', place.end)}
                onOpenMap={() => dialogs.open('map', place.end)}
              />
            ))}
          </div>
          <VehicleAndNotes ride={ride} />
        </ClosableFields>
        <Actions ride={ride} />
        {/* Read aloud, because the price comes by itself, and the next button pays it. */}
        <p role="status" className="sr-only">
          {quote && `Cotización: ${formatFires(figuresOf(quote).fare)}`}
        </p>
        {quote && <QuoteCard quote={quote} />}
        <RouteMap from={from.point} to={to.point} quote={quote} />
      </Form>
      <RideDialogs ride={ride} />
    </div>
  )
}

/**
 * A notice takes the place of the spinner, and with neither the row disappears.
 */
function PositionNotes({ isLocating, notice }: RideForm['position']) {
  if (!isLocating && !notice) return null
  return (
    <div role="status" className="text-note">
      {notice ? (
        <Notice tone="warning">{notice}</Notice>
      ) : (
        <p className="flex items-center gap-3 text-soft">
          <Spinner className="size-4 shrink-0 text-accent" />
          Estamos detectando tu ubicación actual para usarla como origen...
        </p>
      )}
    </div>
  )
}

/**
 * The const assertion keeps the values as the literals that departureOf tells apart.
 */
const WHEN = [
  { value: 'now', label: 'Viajar ya' },
  { value: 'later', label: 'Viajar en otro momento' },
] as const

/**
 * Date and time are shown only for a later ride. The line below them depends on departureOf, whose
 * moment is null while either field is empty or the departure lies more than five minutes in the
 * past. Its paragraph stays mounted even when empty, so that screen readers announce the text once
 * it comes; the empty variant keeps it from taking up a row.
 */
function Schedule({ form }: Pick<RideForm, 'form'>) {
  const { when } = form.values
  return (
    <>
      <SegmentedChoice
        isLabelHidden
        label="Horario"
        className="whitespace-nowrap @max-xs:text-note"
        options={WHEN}
        value={when}
        onChange={(chosen) => form.set({ when: chosen })}
      />
      {when === 'later' && (
        <div className="grid grid-cols-2 gap-3">
          <TextField type="date" label="Fecha" {...form.field('date')} />
          <TextField type="time" label="Hora" {...form.field('time')} />
          <p role="status" className="col-span-2 text-note text-soft empty:contents">
            {hourInVenezuela(departureOf(form.values).at)}
          </p>
        </div>
      )}
    </>
  )
}

/** From this distance on, the ride may be for somebody else, whose name the driver then needs. */
const ELSEWHERE_KM = 1

/**
 * The vehicle is a fixed label, not a field. The hint about another traveller appears abroad, or
 * if the origin is more than 1 km from the device's rough position: 1.4 km shows it, exactly 1 km
 * doesn't. An unknown distance counts as 0 and so gives no hint.
 */
const VehicleAndNotes = ({ ride: { form, from, position } }: { ride: RideForm }) => (
  <div className="grid grid-cols-[auto_1fr] gap-3">
    <div className="grid gap-1.5">
      <span className="text-note font-medium text-soft">Vehículo</span>
      <span className="inline-flex min-h-12 items-center gap-2 rounded-full border border-accent bg-accent/15 px-4 font-semibold">
        <span aria-hidden>🏍️</span>
        Moto
      </span>
    </div>
    <TextField
      label="Notas"
      placeholder="Indicaciones, referencia..."
      hint={
        (isAbroad() || (haversineKm(position.about, from.point) ?? 0) > ELSEWHERE_KM) &&
        '¿Viaja otra persona? Escribe su nombre.'
      }
      {...form.field('notes')}
    />
  </div>
)

/**
 * The submit button exists only while there is a quote. Asking for a new price disables both
 * buttons, so a ride can't be ordered from here at a price that is just being replaced. An open
 * creation also blocks the submit button.
 */
function Actions({ ride: { form, pricing, creation, error, askForQuote } }: { ride: RideForm }) {
  return (
    <>
      {/* "Cotizar" keeps its place, so that the button that pays doesn't appear under a finger. */}
      <div className="grid grid-cols-[8rem_1fr] items-center gap-3 *:px-3">
        <Button
          look="quiet"
          disabled={pricing.isAsking || creation.isRunning}
          onClick={askForQuote}
        >
          {pricing.isAsking ? 'Cotizando...' : 'Cotizar'}
        </Button>
        {pricing.quote ? (
          <Button
            {...form.submitButton}
            isBusy={creation.isRunning}
            disabled={pricing.isAsking || creation.open !== undefined}
          >
            {creation.isRunning ? 'Creando...' : 'Crear solicitud'}
          </Button>
        ) : (
          <p className="text-note text-faint">
            Con origen y destino, el precio aparece solo.
            {/* Lets Enter submit the form before there is a price. */}
            <input type="submit" hidden />
          </p>
        )}
      </div>
      {error && (
        <p role="alert" className="text-bad">
          {error}
        </p>
      )}
      <OpenOutcome of={creation}>
        {({ to_location }) => `Tu solicitud de viaje a ${to_location.label}.`}
      </OpenOutcome>
    </>
  )
}

/**
 * What a dialog was opened with arrives as the second argument: the end of the ride for the first
 * two, the missing amount for the last. The map picker gets the origin's point only when it picks
 * the destination.
 */
function RideDialogs({ ride }: { ride: RideForm }) {
  const { dialogs } = ride
  return (
    <>
      <PiledDialog of={dialogs} name="saved">
        {(control, end) => (
          <SavedLocationsModal
            {...control}
            title={`Mis direcciones (${ENDS[end].name})`}
            onSelect={(_, { label, coords }) => {
              // A saved place without coordinates leaves the field as it was, but the dialog
              // closes all the same.
              if (coords) ride[end].choose(label, coords)
              control.onClose()
            }}
            onCorrect={(before, now) => {
              // Goes to both ends, whichever one opened the dialog, because the same saved place
              // may stand in either field or in either history. Each end checks name and point
              // before it changes anything.
              ride.from.correct(before, now)
              ride.to.correct(before, now)
            }}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="map">
        {(control, end) => (
          <MapPointPicker
            {...control}
            place={ride[end]}
            origin={end === 'to' ? ride.from.point : null}
            near={ride.position.about}
          />
        )}
      </PiledDialog>
      <PiledDialog of={dialogs} name="fires">
        {(control, missing) => <InsufficientFiresModal {...control} missingFires={missing} />}
      </PiledDialog>
    </>
  )
}
