/*
 * Shows the starts and draws of the given raffles in a calendar, by month or by week. `Calendar`
 * holds the only state, the view and a date inside the period on screen, and turns the raffles
 * into events once for both views. `Month` and `Week` get the same props, ask `daysShown` for
 * their days and `eventsOn` for the events of each. Days are handled as text that starts with
 * year, month and day, which makes them easy to compare and cut.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { Link } from 'react-router'
import { dayOf } from '@/core/dates/dayRange'
import { countOf, formatTime } from '@/core/format'
import { paths } from '@/core/links/paths'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { IconButton } from '@/ui/IconButton'
import type { Raffle } from '../records'
import {
  type CalendarView,
  dayName,
  daysShown,
  eventsOf,
  eventsOn,
  moved,
  periodTitle,
  type RaffleCalendarEvent,
} from './calendarDays'

const VIEWS = [
  { value: 'month', label: 'Mes' },
  { value: 'week', label: 'Semana' },
] as const
/**
 * Starts on Monday. The month's cells simply flow into seven columns, so the first day from
 * `daysShown` has to be a Monday as well.
 */
const WEEKDAYS = ['Lun', 'Mar', 'Mié', 'Jue', 'Vie', 'Sáb', 'Dom']
/**
 * The keys are the event types; `EventLink` looks up its word and colour here.
 */
const KINDS = {
  start: { name: 'Inicio', colour: 'text-good' },
  draw: { name: 'Sorteo', colour: 'text-fire' },
}
/**
 * Keeps the month's cells low. A day with 5 events shows 3 links and "+2 más".
 */
const MOST_IN_A_CELL = 3

/** The panel opens below all cards, out of sight. */
const bringIntoSight = (panel: HTMLElement | null) => {
  // React calls this with the element when the panel appears and with null when it goes, hence the
  // `?.`. It stands outside the component so that it stays the same function: one made anew in
  // each render would scroll the page back at every change.
  panel?.scrollIntoView({ behavior: 'smooth' })
}

export function Calendar({ raffles }: { raffles: readonly Raffle[] }) {
  const [view, setView] = useState<CalendarView>('month')
  // Any moment within the period will do. Both views share it, so a change of view stays around
  // the same date, and the arrows move it by one month or one week.
  const [around, setAround] = useState(() => new Date())
  const events = eventsOf(raffles)
  // Both components take a `Period`, so one element below serves either view.
  const Days = view === 'month' ? Month : Week
  const isMonth = view === 'month'
  return (
    <Card ref={bringIntoSight} className="grid scroll-mt-20 grid-cols-1 gap-3 max-sm:px-2">
      <div className="flex flex-wrap items-center justify-between gap-3 max-sm:px-2">
        <div>
          <h2 className="text-section">Calendario de campañas y rifas</h2>
          <p className="text-note text-soft">Basado en fechas de inicio y sorteos programados</p>
        </div>
        <SegmentedChoice
          label="Vista del calendario"
          isLabelHidden
          options={VIEWS}
          value={view}
          onChange={setView}
          className="w-full sm:w-56"
        />
      </div>
      <div className="flex items-center gap-2 max-sm:px-2">
        <h3 aria-live="polite" className="flex-1 font-bold">
          {periodTitle(view, around)}
        </h3>
        <IconButton
          label={isMonth ? 'Mes anterior' : 'Semana anterior'}
          icon={<ChevronLeft />}
          onClick={() => setAround(moved(view, around, -1))}
        />
        <IconButton
          label={isMonth ? 'Mes siguiente' : 'Semana siguiente'}
          icon={<ChevronRight />}
          onClick={() => setAround(moved(view, around, 1))}
        />
        <Button look="quiet" size="small" onClick={() => setAround(new Date())}>
          Hoy
        </Button>
      </div>
      {events.length > 0 ? (
        <Days around={around} events={events} />
      ) : (
        <EmptyState title="No hay fechas de inicio ni sorteos programados para las rifas actuales." />
      )}
    </Card>
  )
}

interface Period {
  around: Date
  events: RaffleCalendarEvent[]
}

/**
 * `day` must have the same form as the text from `dayOf()`, which gives today when called without
 * a date.
 */
const TodayMark = ({ day }: { day: string }) =>
  day === dayOf() && (
    <span className="rounded-full bg-accent px-1 text-[0.625rem] font-bold text-on-accent">
      Hoy
    </span>
  )

/**
 * `hasTime` is set by the week, which has room for the time and for wrapped text. The month cuts
 * long names short, so the full text is also in `title`.
 */
function EventLink({ event, hasTime }: { event: RaffleCalendarEvent; hasTime?: boolean }) {
  const { name: kind, colour } = KINDS[event.type]
  // In the month this reads like "Sorteo: Mi rifa"; in the week the time and a dot take the place
  // of the colon.
  const text = `${kind}${hasTime ? ` ${formatTime(event.date)} ·` : ':'} ${event.name}`
  return (
    <Link
      to={paths.raffle(event.code)}
      title={text}
      className={cx(
        'tint block rounded-md font-semibold hover:underline',
        hasTime ? 'p-2 wrap-anywhere max-lg:py-3' : 'truncate px-0.5 leading-6 sm:px-1.5',
        colour,
      )}
    >
      {text}
    </Link>
  )
}

function Month({ around, events }: Period) {
  // Year and month, such as '2030-01'. A cell whose day doesn't start with it, such as
  // '2030-02-01', belongs to a neighbouring month and is drawn faint.
  const month = dayOf(around).slice(0, 7)
  return (
    <div className="grid grid-cols-7 gap-0.5 text-[0.625rem] sm:gap-1 sm:text-note">
      {WEEKDAYS.map((weekday) => (
        <span key={weekday} className="text-center text-note text-soft">
          {weekday}
        </span>
      ))}
      {daysShown('month', around).map((day) => {
        // The whole list of the day is needed, as the count of hidden events comes from its full
        // length.
        const ofDay = eventsOn(day, events)
        return (
          <div
            key={day}
            className={cx(
              'grid min-h-14 grid-cols-1 content-start gap-0.5 rounded-lg border p-0.5 sm:min-h-20 sm:p-1.5',
              day.startsWith(month) ? 'border-line bg-raised' : 'border-transparent text-faint',
            )}
          >
            <span className="flex items-center justify-between text-note">
              {Number(day.slice(8))}
              <TodayMark day={day} />
            </span>
            {ofDay.slice(0, MOST_IN_A_CELL).map((event) => (
              <EventLink key={event.id} event={event} />
            ))}
            {ofDay.length > MOST_IN_A_CELL && (
              <span className="text-soft">+{ofDay.length - MOST_IN_A_CELL} más</span>
            )}
          </div>
        )
      })}
    </div>
  )
}

/**
 * Lists every event of a day, without the month's limit. The days stand below each other on narrow
 * screens and in seven columns on wide ones.
 */
const Week = ({ around, events }: Period) => (
  <div className="grid grid-cols-1 gap-1 text-note lg:grid-cols-7">
    {daysShown('week', around).map((day) => {
      const ofDay = eventsOn(day, events)
      return (
        <div
          key={day}
          className="grid content-start gap-1.5 rounded-lg border border-line bg-raised p-2"
        >
          <p className="flex flex-wrap items-center gap-x-2">
            <b>{dayName(day, { weekday: 'short' })}</b>
            <TodayMark day={day} />
            <span className="ml-auto text-soft lg:w-full">{countOf(ofDay.length, 'evento')}</span>
          </p>
          {ofDay.length === 0 && <p className="text-faint">Sin eventos este día.</p>}
          {ofDay.map((event) => (
            <EventLink key={event.id} event={event} hasTime />
          ))}
        </div>
      )
    })}
  </div>
)
