import { withCentury } from '@/core/dates/dayRange'
import { hasPassed } from '@/core/dates/typedYear'
import { storeClock } from '@/core/dates/venezuela'
import { formatFires, formatInvoiceNumber, formatUsd } from '@/core/format'
import { toCents } from '@/core/numbers'
import { isMoreOwed, type SoldTerms } from '@/store/orders/corrections'
import { Notice } from '@/ui/Badge'
import { TextField } from '@/ui/fields/TextField'
import { type Counter, NO_PAYMENTS, type Sale, totalOf } from '../sale/sale'
import { leftForLater } from './payment'

/** What the cashier has to know about the invoice that a sale corrects. */
export function CorrectedInvoice({ sale, counter }: { sale: Sale; counter: Counter }) {
  const { of: number, terms, scheduled_for } = sale.correction ?? {}
  if (!number || !terms) return null
  const name = `#${formatInvoiceNumber(number)}`
  const moveTo = (day: string | undefined) =>
    counter.change(({ correction }) => ({
      correction: correction && { ...correction, scheduled_for: day },
    }))
  return (
    <>
      {/* Another till may have corrected the same invoice meanwhile. */}
      {Boolean(terms.next) && (
        <Notice tone="warning">
          {`Ya se facturó la #${terms.next}, que corrige la #${number}. Revisa que no sea esta misma venta.`}
        </Notice>
      )}
      <PaidBefore {...{ sale, terms, name }} />
      {/* The day can change with the correction: a wedding is put off, and its cake with it. */}
      {terms.scheduled_for && (
        <TextField
          label="Para cuándo"
          type="datetime-local"
          error={hasPassed(scheduled_for) ? 'Ese día ya pasó: revisa el año.' : null}
          value={scheduled_for ?? storeClock(terms.scheduled_for) ?? ''}
          onChange={moveTo}
          // Left empty, it becomes the day of the corrected invoice again.
          onBlur={() => moveTo(withCentury(scheduled_for ?? '') || undefined)}
        />
      )}
      {/* A buyer who has spent all their Fires on the old invoice gets them back only by voiding it. */}
      {Boolean(terms.fires) && (
        <p className="text-note">
          Al anular la factura {name} vuelven sus <b>{formatFires(terms.fires)}</b>: anúlala antes
          si esta venta se paga con ellos.
        </p>
      )}
    </>
  )
}

/** What has been paid for the corrected invoice, and how much may still be owed. */
function PaidBefore({ sale, terms, name }: { sale: Sale; terms: SoldTerms; name: string }) {
  const { paid, ways, overpaid, owed } = terms
  // Reckoned without the typed amounts, so that the text doesn't change while somebody types.
  const later = leftForLater({ ...sale, payments: NO_PAYMENTS })
  const isPaid = toCents(paid) > 0
  // Goods that were weighed again may cost more: the text then says why the rest can't stay owed.
  const isMore = toCents(owed) > 0 && isMoreOwed(terms, totalOf(sale))
  if (!isPaid && later === 0 && !isMore) return null
  return (
    <p className="text-note">
      La factura {name}{' '}
      {isPaid ? (
        <>
          ya tiene pagados <b>{formatUsd(paid)}</b>
          {ways && ` (${ways})`}
          {overpaid && ` y ${overpaid} de más`}. Cuenta aquí lo que no hayas devuelto
        </>
      ) : (
        'aún se debe'
      )}
      {later > 0 && (
        <>
          {isPaid ? ', o confirma' : ': confirma'} sin montos y quedan por pagar{' '}
          <b>{formatUsd(later)}</b>
        </>
      )}
      .
      {isMore &&
        ' Solo lo que ya se debía puede quedar por pagar: factura aparte lo que se agrega.'}
    </p>
  )
}
