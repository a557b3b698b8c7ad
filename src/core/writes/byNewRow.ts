import { allOf, asId, type Shape } from '@/core/kept'
import type { WireId } from '@/core/wire'

type Named<Row> = Row extends { id: WireId } ? unknown : { idOf: (row: Row) => WireId }

interface NewRow<Input, Row, Answer> {
  /** Reads the current list that the write adds to, with `readNow`. */
  read: (input: Input) => Promise<readonly Row[]>
  /** Tells the row from others that were added meanwhile. */
  fits?: (row: Row, input: Input) => boolean
  /** The id of a row that has no `id` field. */
  idOf?: (row: Row) => WireId
  /** The answer that the write itself would have given; by default the new row. */
  answerOf?: (made: [Row, ...Row[]]) => Answer | Promise<Answer>
}

/**
 * For a `useCheckedWrite` that adds a row to a list: it succeeded if the list has a new row that
 * fits. `useCheckedWrite({ name, send, ...byNewRow({ read, fits }) })`
 */
export function byNewRow<Input, Row, Answer = Row>(
  by: NewRow<Input, Row, Answer> & Named<Row>,
): {
  before: (input: Input) => Promise<WireId[]>
  known: Shape<WireId[]>
  find: (input: Input, known: readonly WireId[]) => Promise<Answer | null>
} {
  const { read, fits = () => true } = by
  const idOf = by.idOf ?? ((row: Row) => (row as { id: WireId }).id)
  const answerOf = by.answerOf ?? (([row]: [Row, ...Row[]]) => row as unknown as Answer)
  const fitting = async (input: Input) => (await read(input)).filter((row) => fits(row, input))
  return {
    before: async (input) => (await fitting(input)).map(idOf),
    // A list that lacks one of its ids is unreadable: that row would pass for the new one.
    known: allOf(asId),
    find: async (input, known) => {
      const old = new Set(known)
      const [first, ...others] = (await fitting(input)).filter((row) => !old.has(idOf(row)))
      return first === undefined ? null : answerOf([first, ...others])
    },
  }
}
