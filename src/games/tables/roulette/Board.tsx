import { type CSSProperties, type SyntheticEvent, useState } from 'react'
import {
  amountOn,
  colorOf,
  EVEN_CHANCES,
  FIELDS,
  type RouletteBet,
  type RouletteField,
} from '../rouletteRecords'
import { Chip } from './Chip'
import { followArrow } from './followArrow'

const CHANCE_NAMES = {
  low: '1-18',
  even: 'Par',
  red: 'Rojo',
  black: 'Negro',
  odd: 'Impar',
  high: '19-36',
}

/** A field's name, its colour, and its place on the upright board and on the one that lies across. */
function lookOf({ bet_type, bet_numbers: [n = 0] }: RouletteField) {
  if (bet_type === 'straight') {
    const [street, place] = [Math.ceil(n / 3), (n - 1) % 3]
    return {
      name: String(n),
      color: colorOf(n),
      upright: n === 0 ? '1 / 3 / 2 / 6' : `${street + 1} / ${place + 3}`,
      across: n === 0 ? '1 / 5 / 2 / 9' : `${4 - place} / ${street}`,
    }
  }
  if (bet_type === 'dozen') {
    return {
      name: `${n * 12 - 11}-${n * 12}`,
      upright: `${n * 4 - 2} / 2 / span 4`,
      across: `5 / ${n * 4 - 3} / 6 / span 4`,
    }
  }
  const place = EVEN_CHANCES.indexOf(bet_type)
  return {
    name: CHANCE_NAMES[bet_type],
    color: bet_type === 'red' || bet_type === 'black' ? bet_type : undefined,
    upright: `${place * 2 + 2} / 1 / span 2`,
    across: `6 / ${place * 2 + 1} / 7 / span 2`,
  }
}

const placeOf = ({ target }: SyntheticEvent) =>
  Number((target as Element).closest('button')?.value ?? -1)

/**
 * The board. The Tab key stops at it once, and arrow keys move inside it. It handles the presses of
 * all its fields, so that a chip redraws only its own.
 */
export function Board({
  bets,
  isClosed,
  onPress,
}: {
  bets: RouletteBet[]
  isClosed: boolean
  onPress: (field: RouletteField) => void
}) {
  const [tabStop, setTabStop] = useState(0)
  return (
    <div
      role="group"
      aria-label="Tablero"
      // Not `disabled`: that takes the keyboard's focus away with every spin.
      aria-disabled={isClosed}
      className="roulette-board"
      data-quick
      onClick={(event) => {
        const field = FIELDS[placeOf(event)]
        if (field && !isClosed) onPress(field)
      }}
      onKeyDown={followArrow}
      onFocus={(event) => setTabStop(placeOf(event))}
    >
      {FIELDS.map((field, place) => (
        <Field
          key={place}
          {...{ field, place }}
          amount={amountOn(field, bets)}
          isTabStop={place === tabStop}
        />
      ))}
    </div>
  )
}

function Field({
  field,
  place,
  amount,
  isTabStop,
}: {
  field: RouletteField
  place: number
  amount: number
  isTabStop: boolean
}) {
  const { name, color, upright, across } = lookOf(field)
  return (
    <button
      type="button"
      aria-label={amount > 0 ? `${name}, apostado: ${amount}` : name}
      data-pocket={color}
      style={{ '--upright': upright, '--across': across } as CSSProperties}
      value={place}
      tabIndex={isTabStop ? 0 : -1}
    >
      {name}
      {amount > 0 && (
        <>
          <span className="roulette-mark" />
          <Chip
            amount={amount}
            className="pointer-events-none absolute -top-1.5 -right-1 z-1 size-7 text-[0.625rem]"
          />
        </>
      )}
    </button>
  )
}
