/*
 * Runs typed rows through `toEntryRequest` before judging them, so the cases cover the dropping of
 * incomplete rows as well as the balance check.
 */
import { expect, test } from 'vitest'
import { objectionTo, toEntryRequest } from './entry'

/**
 * A row is written as account|debit|credit, and missing parts become empty texts: 'b||100' is
 * account b with no debit and a credit of 100.
 */
const entryOf = (rows: string[]) =>
  toEntryRequest({
    entry_date: '',
    description: '',
    lines: rows.map((row) => {
      const [account_id = '', debit_usdt = '', credit_usdt = ''] = row.split('|')
      return { account_id, debit_usdt, credit_usdt }
    }),
  })

test.each([
  [['a|100|', 'b||100'], null],
  [['a|100|', 'b||100.00005'], null],
  [['a|0.1|', 'a|0.2|', 'b||0.3'], null],
  [['a|100|', '|50|', 'c|-5|', 'b||100'], null],
  [['a|100|', 'b||100.001'], 'Asiento desbalanceado'],
  [['a|100|', 'b||60', '||40'], 'Asiento desbalanceado'],
  [['a|100|'], 'Mínimo 2 líneas'],
  [['a|100|', '||100'], 'Mínimo 2 líneas'],
  [['a|0|', 'b||0'], 'Mínimo 2 líneas'],
])('the rows %j are refused: %s', (rows, objection) => {
  expect(objectionTo(entryOf(rows))).toBe(objection)
})
