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

/** What whoever takes the money has to know of the invoice that a sale corrects. */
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
      {/* At another till somebody may have corrected the same invoice meanwhile. */}
      {Boolean(terms.next) && (
        <Notice tone="warning">
          {`Ya se facturó la #${terms.next}, que corrige la #${number}. Revisa que no sea esta misma venta.`}
        </Notice>
      )}
      <PaidBefore {...{ sale, terms, name }} />
      {/* A wedding moves, and its cake with it. */}
      {terms.scheduled_for && (
        <TextField
          label="Para cuándo"
          type="datetime-local"
          error={hasPassed(scheduled_for) ? 'Ese día ya pasó: revisa el año.' : null}
          value={scheduled_for ?? storeClock(terms.scheduled_for) ?? ''}
          onChange={moveTo}
          // Emptied, it is for the day that it was.
          onBlur={() => moveTo(withCentury(scheduled_for ?? '') || undefined)}
        />
      )}
      {/* Who has spent all their Fires on it has none for this sale. */}
      {Boolean(terms.fires) && (
        <p className="text-note">
          Al anular la factura {name} vuelven sus <b>{formatFires(terms.fires)}</b>: anúlala antes
          si esta venta se paga con ellos.
        </p>
      )}
    </>
  )
}

/** What has come for it, and what of it may still be owed. */
function PaidBefore({ sale, terms, name }: { sale: Sale; terms: SoldTerms; name: string }) {
  const { paid, ways, overpaid, owed } = terms
  // Said the same while amounts are typed.
  const later = leftForLater({ ...sale, payments: NO_PAYMENTS })
  const isPaid = toCents(paid) > 0
  // Weighed again, 5 kg were 5,3: whoever brings them reads why that can't be owed, too.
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
