/*
 * Lets the user pick a range of days from ready-made periods or by typing two dates. The parent
 * owns the chosen range: both ways end in the same `choose`, which reports the range and closes
 * the popover. The button's text is derived from that range on each render, so no period name is
 * stored.
 */
import { CalendarDays } from 'lucide-react'
import { LatePopover } from '@/core/screens/lateDialogs'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { TextField } from '@/ui/fields/TextField'
import { filterClass } from '@/ui/lists/FilterChoice'
import { useToday } from './countdown'
import {
  type DayRange,
  formatRange,
  type Period,
  PERIOD_NAMES,
  rangeOf,
  withCentury,
} from './dayRange'

const USUAL: Period[] = ['today', 'yesterday', 'this_week', 'this_month', 'last_30_days']
const ALL_DAYS = 'Todas las fechas'

/** The days that a list or a report covers: a period with one press, or any two dates. */
export function DayRangeChoice({
  value,
  onChange,
  periods = USUAL,
  isRequired = false,
}: {
  value: DayRange
  onChange: (range: DayRange) => void
  periods?: readonly Period[]
  /** Both ends must be given. */
  isRequired?: boolean
}) {
  const today = useToday()
  // The ranges are worked out anew from `today` on each render. A range picked as "Hoy" on the
  // 26th therefore reads "Ayer" on the 27th, because its dates stay the same.
  const choices = [
    ...periods.map((period) => ({ name: PERIOD_NAMES[period], range: rangeOf(period, today) })),
    ...(isRequired ? [] : [{ name: ALL_DAYS, range: { from: '', to: '' } }]),
  ]
  // Periods can coincide, and the first match wins: on a Monday, "Hoy" and "Esta semana" are both
  // that single day, so with the usual periods only "Hoy" is marked.
  const chosen = choices.find(({ range }) => range.from === value.from && range.to === value.to)
  // Dates that fit no period are written out, such as "1 dic – 26 dic".
  const text = chosen?.name ?? formatRange(value, today)
  return (
    <LatePopover
      label="Período"
      trigger={
        <button
          type="button"
          aria-label={`Período: ${text}`}
          className={filterClass(!isRequired && text !== ALL_DAYS)}
        >
          <CalendarDays />
          {text}
        </button>
      }
    >
      {(close) => {
        const choose = (range: DayRange) => {
          onChange(range)
          close()
        }
        return (
          <div className="grid gap-4">
            <div className="flex flex-wrap gap-2">
              {choices.map((choice) => (
                <Chip
                  key={choice.name}
                  isChosen={choice === chosen}
                  onClick={() => choose(choice.range)}
                >
                  {choice.name}
                </Chip>
              ))}
            </div>
            <TypedDays {...{ value, isRequired, choose }} />
          </div>
        )
      }}
    </LatePopover>
  )
}

/** Typed dates apply once both are complete: a half-typed one is a date in the year 2. */
function TypedDays({
  value,
  isRequired,
  choose,
}: {
  value: DayRange
  isRequired: boolean
  choose: (range: DayRange) => void
}) {
  // Used for both the check and the result, so that what is checked is what gets applied. A typed
  // "0026-12-27" counts as "2026-12-27" in each.
  const daysOf = ({ from, to }: DayRange) => ({ from: withCentury(from), to: withCentury(to) })
  // Gives false, meaning no error, when the day is filled in or may stay open.
  const missing = (day: string) => isRequired && !day && 'Elige una fecha'
  const form = useForm({
    initial: { from: value.from, to: value.to },
    check: (typed) => {
      // Days written as year, month and day sort as text in date order, so `<` is enough. Without
      // the century, "0026-12-27" would seem to lie before "2026-12-01". An empty start never
      // makes the end too early, as no text sorts before an empty one.
      const { from, to } = daysOf(typed)
      return {
        from: missing(from),
        to: missing(to) || (to !== '' && to < from && 'Es anterior al inicio'),
      }
    },
    send: (typed) => choose(daysOf(typed)),
    dropsWork: true,
  })
  return (
    <Form
      form={form}
      className="grid grid-cols-[repeat(auto-fit,minmax(15ch,1fr))] gap-3 border-t border-line pt-4 [&_input]:px-3"
    >
      <TextField label="Desde" type="date" max="9999-12-31" {...form.field('from')} />
      <TextField label="Hasta" type="date" max="9999-12-31" {...form.field('to')} />
      <Button {...form.submitButton} className="col-span-full">
        Aplicar
      </Button>
    </Form>
  )
}
