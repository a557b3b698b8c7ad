/*
 * Draws a single number of the board as an option of its listbox, turning the look into the spoken
 * label, the style hook and the disabled state.
 */
import './board.css'
import { isSomebodyElses, type NumberLook } from './numberStates'

/**
 * Free and selected numbers have no entry, so their label is left out and the number itself is
 * read.
 */
const SPOKEN: Partial<Record<NumberLook, string>> = {
  sold: 'vendido',
  reserved: 'reservado',
  bought: 'tuyo',
  held: 'reservado para ti',
}

/** One number. The board handles all taps itself and finds the number by `data-idx`. */
export const NumberCell = ({
  id,
  idx,
  total,
  look,
  isSelected,
  hasCursor,
  disabled,
}: {
  id: string
  idx: number
  total: number
  look: NumberLook
  isSelected: boolean
  /**
   * False becomes undefined on the element, because React would otherwise write out the attribute
   * with the text "false".
   */
  hasCursor: boolean
  disabled: boolean
}) => (
  <div
    id={id}
    role="option"
    aria-label={SPOKEN[look] && `${idx}, ${SPOKEN[look]}`}
    aria-selected={isSelected}
    aria-disabled={disabled || isSomebodyElses(look)}
    aria-posinset={idx}
    aria-setsize={total}
    data-idx={idx}
    data-look={look}
    data-cursor={hasCursor || undefined}
    className="raffle-number"
  >
    {idx}
  </div>
)
