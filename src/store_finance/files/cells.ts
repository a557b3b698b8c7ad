/*
 * Writes single values as the text of a cell, for the PDF and CSV reports alike. The date cells
 * are made by `written` from shared options, and a missing value becomes a placeholder so that
 * columns keep their shape.
 */
import { formatInvoiceNumber, toDate } from '@/core/format'
import { toAmountText, toNumber } from '@/core/numbers'
import type { Order } from '@/store/orders/orderRecords'

type Moment = Parameters<typeof toDate>[0]

/**
 * Builds the formatter once for each kind of cell and reuses it for all rows.
 */
function written(options: Intl.DateTimeFormatOptions, missing: string) {
  const format = new Intl.DateTimeFormat('es-VE', options)
  return (moment: Moment) => {
    const date = toDate(moment)
    return date ? format.format(date) : missing
  }
}

/**
 * Names no time zone, so alone, as in `dateCell`, it goes by the device's clock; together with
 * `TIME` it goes by Caracas.
 */
const DAY = { day: 'numeric', month: 'numeric', year: 'numeric' } as const
/** By the store's clock, as on its invoices, so that sums by day agree. */
const TIME = { hour: '2-digit', minute: '2-digit', timeZone: 'America/Caracas' } as const

/** "1/3/2025" */
export const dateCell = written(DAY, '-')
/** "1/3/2025, 8:05:00 p. m." */
export const momentCell = written({ ...DAY, ...TIME, hour: 'numeric', second: '2-digit' }, '-')
/** "01/03/2025, 08:05 p. m." */
export const evenMomentCell = written(
  { ...DAY, day: '2-digit', month: '2-digit', ...TIME },
  '--/--',
)
/** "08:05 p. m." */
export const timeCell = written(TIME, '--:--')

/** "$1250.00" */
export const dollarsCell = (amount: unknown) => `$${toAmountText(amount)}`
/** "83.3%" for 0.8333. */
export const percentCell = (fraction: unknown) => `${(toNumber(fraction) * 100).toFixed(1)}%`
export const invoiceCell = ({ invoice_number }: Order) => `#${formatInvoiceNumber(invoice_number)}`
/**
 * An order without a type reads "LOCAL".
 */
export const typeCell = ({ type }: Order) => (type || 'local').toUpperCase()
