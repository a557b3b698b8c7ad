import type { WireId } from '@/core/wire'

type Named<Row> = Row extends { id: WireId } ? unknown : { idOf: (row: Row) => WireId }

interface NewRow<Input, Row, Answer> {
  /** Reads the list that the write adds to, as it is now: through `readNow`. */
  read: (input: Input) => Promise<readonly Row[]>
  /** Tells the row from others that came meanwhile. */
  fits?: (row: Row, input: Input) => boolean
  /** What names a row that has no `id`. */
  idOf?: (row: Row) => WireId
  /** What the write itself would have answered; the new row, unless given. */
  answerOf?: (made: [Row, ...Row[]]) => Answer | Promise<Answer>
}

/**
 * For a `useCheckedWrite` that leaves a row in a list: it went through when the list holds one that
 * fits and wasn't there before. `useCheckedWrite({ name, send, ...byNewRow({ read, fits }) })`
 */
export function byNewRow<Input, Row, Answer = Row>(
  by: NewRow<Input, Row, Answer> & Named<Row>,
): {
  before: (input: Input) => Promise<WireId[]>
  find: (input: Input, known: readonly WireId[]) => Promise<Answer | null>
} {
  const { read, fits = () => true } = by
  const idOf = by.idOf ?? ((row: Row) => (row as { id: WireId }).id)
  const answerOf = by.answerOf ?? (([row]: [Row, ...Row[]]) => row as unknown as Answer)
  const fitting = async (input: Input) => (await read(input)).filter((row) => fits(row, input))
  return {
    before: async (input) => (await fitting(input)).map(idOf),
    find: async (input, known) => {
      const old = new Set(known)
      const [first, ...others] = (await fitting(input)).filter((row) => !old.has(idOf(row)))
      return first === undefined ? null : answerOf([first, ...others])
    },
  }
}
