/*
 * Turns a professional and a day into a list of free hours and hands the chosen one to the parent,
 * which does the holding itself. The staff list comes first: the professional found in it gives
 * the id that, with the date, keys the query for the hours. What the user picks is kept in state,
 * but the professional and the slot in effect are looked up again in the read lists on each
 * render. So an hour that drops out of a refreshed list loses its slot, and the button that holds
 * it is disabled.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { backendNow } from '@/core/dates/backendClock'
import { dayOf, withCentury } from '@/core/dates/dayRange'
import { hasPassed } from '@/core/dates/typedYear'
import { hourInVenezuela, isAbroad } from '@/core/dates/venezuela'
import { formatDate, formatTime } from '@/core/format'
import { sameId, type WireId } from '@/core/wire'
import type { AppointmentHold } from '@/store/orders/cartRecords'
import type { AppointmentStaff } from '@/store/people/appointmentRecords'
import { toldApart } from '@/store/people/toldApart'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { DialogActions } from '@/ui/overlays/Dialog'
import { nextHoldId } from '../unusedHold'
import { appointmentQueries } from './appointmentQueries'

export interface WantedSlot {
  staff_id: string
  staff_name: string
  /**
   * Copied unchanged from the listed slot, because the choice is matched against the list by
   * comparing these strings exactly.
   */
  start_at: string
  /** The hour that this one replaces: the id of its hold, or the name of a request without an answer yet. */
  replaced: string
}

/** A day in UTC, as the back end counts them. */
const dayInUtc = (time: number) => new Date(time).toISOString().slice(0, 10)
/**
 * Earliest day that the date field offers. It is counted in UTC like the queried days, so late in
 * a Venezuelan evening it is already tomorrow's date.
 */
const today = () => dayInUtc(backendNow())

/**
 * An empty display_name falls through to the username too, as || skips empty strings.
 */
const nameOf = ({ display_name, username }: AppointmentStaff) => display_name || username || 'Staff'

/** Chooses a professional, a day and an hour. */
export function SlotChoice({
  productId,
  storeId,
  held,
  staffFailure,
  isHeld,
  isHolding,
  onChange,
  onHold,
  onCancel,
}: {
  productId: WireId
  storeId: WireId
  /** The hour that is being changed. The choice begins with its day and professional. */
  held: AppointmentHold | null
  staffFailure?: string
  /** Whether the chosen hour is already held. */
  isHeld: boolean
  /**
   * Locks the fields, the hours and the cancel button while the request runs, so the choice can't
   * change under it.
   */
  isHolding: boolean
  /**
   * Called on each new professional, day or hour. The booking dialog then drops its hold from
   * state, so that the next press requests the new hour and doesn't confirm the old one.
   */
  onChange: () => void
  onHold: (slot: WantedSlot) => void
  onCancel: () => void
}) {
  // Frozen at mount: a later change of the held prop, such as after a confirmation, doesn't alter
  // what this choice started from.
  const [former] = useState(held)
  // Also fixed for the life of the component, since it is part of the key of the hours query and
  // goes out with the hold request. nextHoldId writes to the tab's storage, so it runs in the
  // initializer and just when there is no former hold id.
  const [replaced] = useState(() => former?.hold_id ?? nextHoldId())
  const [chosenStaff, setChosenStaff] = useState(former?.staff_id)
  // Starts on the later of today and the former hour's day. If now is 12 March and the former hour
  // was on 10 March, the field shows 12 March. A missing or unreadable start parses to NaN, which
  // becomes 0 and loses to the current time.
  const [typedDate, setTypedDate] = useState(() =>
    dayInUtc(Math.max(backendNow(), Date.parse(former?.start_at ?? '') || 0)),
  )
  const date = withCentury(typedDate)
  // The former hour begins as chosen. It can be selected in the list because the query counts the
  // hour of the replaced hold as free.
  const [chosenStart, setStart] = useState(former?.start_at)

  const staffRead = useQuery(appointmentQueries.staff(storeId, staffFailure))
  const { data: staff = [], isLoading: isStaffLoading } = staffRead
  // The same labels serve the select, the search by a former staff_name and the name passed to
  // onHold, so a name stored by this dialog can be found again.
  const called = toldApart(staff, nameOf)
  const wanted = staff.find((one) =>
    // An invoice gives only the name of its professional. If two share it, neither is chosen.
    chosenStaff == null ? called(one) === former?.staff_name : sameId(one.id, chosenStaff),
  )
  // Falls back to the first professional, so hours show before anyone is picked. With an empty
  // list the id below becomes '', which keeps the hours query from running.
  const attendant = wanted ?? staff[0]
  const staff_id = String(attendant?.id ?? '')
  // If the wanted professional takes no more appointments, the hour has to be chosen again.
  const start = wanted && chosenStart
  const slotsRead = useQuery(appointmentQueries.slots(storeId, productId, staff_id, date, replaced))
  const { data: slots = [], isFetching: areSlotsLoading } = slotsRead
  // Undefined while the hours load or when the chosen one is not among them; the button then stays
  // disabled.
  const slot = slots.find(({ start_at }) => start_at === start)
  // Called without an argument it clears the hour, as an hour belongs to one professional and one
  // day.
  const choose = (next?: string) => {
    setStart(next)
    onChange()
  }

  return (
    <>
      <div className="grid gap-4">
        {isStaffLoading && <p className="text-soft">Cargando staff disponible...</p>}
        {hasFailed(staffRead) && (
          <ReadFailure read={staffRead} failure="No pudimos leer quién atiende" />
        )}
        {staffRead.data?.length === 0 && (
          <Notice tone="warning">No hay personal disponible para reservas en este momento.</Notice>
        )}
        {staff.length > 0 && (
          <SelectField
            label="Profesional"
            value={staff_id}
            disabled={isHolding}
            onChange={(next) => {
              setChosenStaff(next)
              choose()
            }}
            options={staff.map((one) => ({ value: String(one.id), label: called(one) }))}
          />
        )}
        <TextField
          label="Fecha"
          type="date"
          value={typedDate}
          min={today()}
          disabled={isHolding}
          onChange={(next) => {
            setTypedDate(next)
            choose()
          }}
        />
        {areSlotsLoading && <p className="text-soft">Buscando horarios disponibles...</p>}
        {hasFailed(slotsRead) && (
          <ReadFailure read={slotsRead} failure="No pudimos leer los horarios" />
        )}
        {!areSlotsLoading && slotsRead.data?.length === 0 && (
          <div className="text-soft">
            <p>No hay horarios disponibles para esta fecha.</p>
            <p className="text-note">
              {hasPassed(typedDate)
                ? 'Ese día ya pasó: revisa el año.'
                : 'Si alguien está apartando una hora, se libera en 15 minutos.'}
            </p>
          </div>
        )}
        {slots.length > 0 && isAbroad() && (
          // The line is always there, so that the hours below don't move under the finger.
          <p role="status" className="min-h-5 text-note text-soft">
            {hourInVenezuela(slot?.start_at)}
          </p>
        )}
        {slots.length > 0 && (
          <div role="group" aria-label="Horarios" className="grid grid-cols-2 gap-2 sm:grid-cols-3">
            {slots.map(({ start_at, end_at }) => (
              <Chip
                key={start_at}
                isChosen={start_at === start}
                disabled={isHolding}
                onClick={() => {
                  // Fixes the professional who may so far be just the fallback. Without this,
                  // wanted would stay undefined, start with it, and the pressed hour would never
                  // show as chosen.
                  setChosenStaff(staff_id)
                  choose(start_at)
                }}
                className="justify-center whitespace-nowrap"
              >
                <span className="grid">
                  {/* The days are counted in UTC, so an evening hour may fall on another day here. */}
                  {dayOf(start_at) !== date && (
                    <span className="text-note">{formatDate(start_at)}</span>
                  )}
                  {formatTime(start_at)} - {formatTime(end_at)}
                </span>
              </Chip>
            ))}
          </div>
        )}
        {isHeld && (
          <Notice tone="good">
            Horario reservado temporalmente. Confirma el pedido para completar la cita.
          </Notice>
        )}
      </div>
      <DialogActions>
        <Button look="quiet" disabled={isHolding} onClick={onCancel}>
          Cancelar
        </Button>
        <Button
          isBusy={isHolding}
          disabled={!slot}
          onClick={() =>
            slot &&
            attendant &&
            onHold({
              staff_id,
              staff_name: called(attendant),
              start_at: slot.start_at,
              replaced,
            })
          }
        >
          {isHolding ? 'Reservando...' : isHeld ? 'Usar este horario' : 'Reservar horario'}
        </Button>
      </DialogActions>
    </>
  )
}
