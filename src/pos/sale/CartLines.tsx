import { CalendarClock, FileText, ShoppingCart } from 'lucide-react'
import { useEffect, useId, useRef } from 'react'
import { useNow } from '@/core/dates/countdown'
import { formatDateTime, formatInvoiceNumber, formatUsd } from '@/core/format'
import { answersInShort } from '@/options/answersInShort'
import { OptionName } from '@/options/OptionName'
import { asksForAppointment } from '@/options/whatOptionsAsk'
import type { AppointmentHold, DocFormEntry } from '@/store/orders/cartRecords'
import { hourWith } from '@/store/orders/schedule'
import { goodsKey } from '@/store/products/goodsKey'
import { modifierGroups } from '@/store/products/modifierSelection'
import { cx } from '@/ui/cx'
import { EmptyState } from '@/ui/EmptyState'
import { selectText } from '@/ui/fields/selectText'
import { StepButton } from '@/ui/fields/StepButton'
import { toast } from '@/ui/overlays/toast'
import type { PosCartLine } from '../tillRecords'
import {
  isEmptied,
  isFraction,
  lineTotal,
  mostUnitsOf,
  WHOLE_ONLY,
  withQuantity,
  withTyped,
} from './cart'
import { DiscountLine } from './DiscountLine'
import { type Counter, type Sale, useSale } from './sale'
import { TravellerList } from './TravellerList'
import { otherTripFor, seatedOn, type Traveller } from './travellers'
import { keepUnusedHoldsOf } from './unusedHolds'

/** Scrolls the panel when the list has grown. `scrollIntoView` also moves the catalogue. */
function useNewLineInSight(count: number) {
  const list = useRef<HTMLUListElement>(null)
  const before = useRef(count)
  useEffect(() => {
    const panel = list.current?.parentElement
    if (panel && count > before.current) {
      const hidden =
        list.current!.getBoundingClientRect().bottom - panel.getBoundingClientRect().bottom
      panel.scrollBy({ top: Math.max(0, hidden) })
    }
    before.current = count
  }, [count])
  return list
}

interface Letters {
  /** Opens the answers of a line, to be read or corrected. */
  onLetter: (letter: DocFormEntry) => void
}

export function CartLines({ counter, onLetter }: { counter: Counter } & Letters) {
  const sale = useSale(counter)
  const { cart } = sale
  const list = useNewLineInSight(cart.length)
  return (
    <>
      {/* The list stays when it is empty: it takes the keyboard's focus from the last line. */}
      <ul ref={list} tabIndex={-1} aria-label="Carrito" className="outline-none">
        {cart.map((line, index) => (
          <Line
            key={`${goodsKey(line)}-${index}`}
            {...{ line, counter, onLetter }}
            travellers={seatedOn(line, cart, sale.correction?.travellers)}
            otherTrip={otherTripFor(line, cart, sale.correction?.travellers)}
            // After a line is removed, an equal next one takes over its buttons. With a changed
            // value they count as new buttons, so a double tap removes only one line.
            alikeIn={isAlike(line, cart[index + 1]) ? cart.length : undefined}
          />
        ))}
      </ul>
      {cart.length > 0 ? (
        <DiscountLine of={sale} />
      ) : (
        <EmptyState icon={<ShoppingCart />} title="El carrito está vacío">
          Toca un producto para agregarlo.
        </EmptyState>
      )}
    </>
  )
}

const isAlike = (line: PosCartLine, next: PosCartLine | undefined) =>
  next !== undefined && next.id === line.id && goodsKey(next) === goodsKey(line)

function Line({
  line,
  counter,
  onLetter,
  travellers,
  otherTrip,
  alikeIn,
}: Letters & {
  line: PosCartLine
  counter: Counter
  travellers: readonly Traveller[]
  otherTrip: PosCartLine | undefined
  alikeIn: number | undefined
}) {
  const hintId = useId()
  const isWrong = line.typed !== undefined && !isEmptied(line)
  const change = (edit: (sale: Sale) => Partial<Sale>) => {
    const corrected = counter.sale().correction?.of
    counter.change(edit)
    // Without lines the correction has ended: what is added next is a new sale.
    if (corrected && !counter.sale().correction) {
      const text = `Ya no modificas la factura #${formatInvoiceNumber(corrected)}. Ábrela otra vez, y agrega lo nuevo antes de quitar lo viejo. Para devolverlo todo, anúlala o pídeselo a quien administra la tienda.`
      toast(text, { duration: 10_000 })
    }
  }
  return (
    <li className="flex flex-wrap items-center gap-2 border-b border-line py-2">
      <div className="min-w-0 flex-1 text-note text-soft">
        <p className="text-body leading-snug font-semibold wrap-anywhere text-ink">{line.name}</p>
        {modifierGroups(line).map(({ name, options }) => (
          <p key={name}>
            {name}:{' '}
            {options.map((option, index) => (
              <span key={option.id}>
                {index > 0 && ', '}
                <OptionName option={option} />
              </span>
            ))}
          </p>
        ))}
        {line.appointment ? (
          <Hour of={line.appointment} />
        ) : (
          // A corrected invoice comes back without the hours that it had booked.
          asksForAppointment(line, line.modifiers) && (
            <p className="flex items-center gap-1 text-coin">
              <CalendarClock className="size-3.5 shrink-0" />
              Sin hora reservada
            </p>
          )
        )}
        {line.doc_forms?.map((letter) => (
          <button
            key={letter.template_id}
            type="button"
            aria-label={`Editar: ${letter.template_name}`}
            className="flex min-h-11 items-center gap-1 text-left text-good underline"
            onClick={() => onLetter(letter)}
          >
            <FileText className="size-3.5 shrink-0" />
            {letter.template_name}
          </button>
        ))}
        {/* The answers tell equal lines apart: papers for three children are three lines with one name. */}
        <p className="truncate empty:hidden">{answersInShort(line)}</p>
      </div>
      <Quantity
        line={line}
        alikeIn={alikeIn}
        hintId={isWrong ? hintId : undefined}
        onChange={(quantity) => {
          change(({ cart }) => ({ cart: withQuantity(cart, line, quantity) }))
          if (quantity <= 0) keepUnusedHoldsOf([line], counter.sale().cart)
        }}
        onType={(typed) => counter.change(({ cart }) => ({ cart: withTyped(cart, line, typed) }))}
      />
      <div className="min-w-17 text-right">
        <p className="font-bold">{formatUsd(lineTotal(line))}</p>
        <p className="text-note text-faint">{formatUsd(line.price_usdt)} c/u</p>
      </div>
      {travellers.length > 0 && (
        <TravellerList {...{ line, travellers, otherTrip }} onChange={change} />
      )}
      {isWrong && (
        <p id={hintId} role="alert" className="basis-full text-right text-note text-bad">
          {WHOLE_ONLY}
          {isFraction(line) && '. ¿Por peso? Ponle al producto opciones, como ¼ y ½ kg'}
        </p>
      )}
    </li>
  )
}

/** The reserved hour. It expires while an invoice is set aside: then others can take it. */
function Hour({ of: { start_at, staff_name, held_until = Infinity } }: { of: AppointmentHold }) {
  const isOver = useNow(10_000) >= held_until
  return (
    <p className={cx('flex items-center gap-1', isOver ? 'text-bad' : 'text-good')}>
      <CalendarClock className="size-3.5 shrink-0" />
      {isOver ? 'La reserva venció' : hourWith(formatDateTime(start_at), staff_name)}
    </p>
  )
}

/** Moves the focus to the list, from where typed letters go to the search. */
const goOnInList = (from: Element) => from.closest('ul')?.focus({ preventScroll: true })

function Quantity({
  line,
  alikeIn,
  hintId,
  onChange,
  onType,
}: {
  line: PosCartLine
  alikeIn: number | undefined
  /** The id of the text that says what is wrong with the quantity. */
  hintId?: string
  onChange: (quantity: number) => void
  onType: (typed: string) => void
}) {
  const { name, quantity, typed, appointment } = line
  const most = mostUnitsOf(appointment)
  return (
    <div
      className={cx(
        'flex items-center rounded-full border bg-raised focus-within:border-accent',
        hintId ? 'border-bad' : 'border-line',
      )}
    >
      <StepButton
        isPlain
        value={alikeIn}
        by={-1}
        label={name}
        onClick={({ currentTarget }) => {
          // The button disappears with its line, so the focus moves to the list.
          if (quantity <= 1) goOnInList(currentTarget)
          onChange(quantity - 1)
        }}
      />
      <input
        aria-label={`Cantidad: ${name}`}
        aria-invalid={hintId !== undefined}
        aria-describedby={hintId}
        inputMode="numeric"
        maxLength={4}
        value={typed ?? quantity}
        onFocus={selectText}
        onChange={({ target }) => onType(target.value)}
        onBlur={() => isEmptied(line) && onChange(0)}
        // Enter leaves the field, so that what is typed next doesn't change the quantity. A
        // line without a quantity is removed.
        onKeyDown={({ key, currentTarget }) => key === 'Enter' && goOnInList(currentTarget)}
        className="-mx-1 h-11 w-10 bg-transparent text-center text-[1rem] font-semibold outline-none"
      />
      <StepButton
        isPlain
        by={1}
        label={name}
        disabled={quantity >= most}
        onClick={() => onChange(quantity + 1)}
      />
    </div>
  )
}
