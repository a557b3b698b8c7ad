/*
 * Shows the state of a store's subscription, takes its payment and lists recent receipts. The
 * amounts come from one query and the receipts from another, which also serves to check a payment
 * whose answer was lost. After a payment the store, its catalogue and its economy are refreshed,
 * as they are read under other keys.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatDate, formatFires } from '@/core/format'
import { oneOf } from '@/core/kept'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { byNewRow } from '@/core/writes/byNewRow'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { storeWalletQueries } from '@/store/money/storeWallet'
import { economyOf } from '@/store/orders/salesKey'
import type { Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { Badge, Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { Figures } from '@/ui/Figures'

/**
 * Counted from the start of the list in the order in which it was read; nothing is sorted here.
 */
const RECEIPTS_SHOWN = 3

/**
 * Whatever is neither active nor in its grace period counts as inactive, including a missing
 * status.
 */
function StatusBadge({ status }: { status: string | undefined }) {
  if (status === 'active') return <Badge tone="good">Activa</Badge>
  if (status === 'grace_period') return <Badge tone="warning">Gracia</Badge>
  return <Badge tone="bad">Inactiva</Badge>
}

/**
 * Paying needs `canAfford` to be exactly true, no reading under way and no earlier payment with an
 * open outcome. The warning needs exactly false and an amount due above zero. If `canAfford` is
 * missing, the button is therefore disabled without a warning.
 */
export function Subscription({ store }: { store: Store }) {
  const statusQuery = storeWalletQueries.subscription(store.id)
  // Kept in a variable because the list shown and the check of a payment must use the same query.
  const receiptsQuery = storeWalletQueries.receipts(store.id)
  // Read again at each opening, as the amount due and the wallet's balance must be current.
  const { data: subscription, isFetching } = useQuery({ ...statusQuery, staleTime: 0 })
  // Read without waiting for the subscription. Until receipts arrive, or if there are none, their
  // heading is left out too.
  const { data: receipts } = useQuery(receiptsQuery)
  // A repeated payment would buy a second year, so after a lost answer the receipts are checked.
  const payment = useCheckedWrite({
    name: `store-subscription:${store.id}`,
    input: oneOf('all'),
    // The sole choice is 'all', which the button words as subscription and commissions together.
    send: (payment_type: 'all') =>
      http.post(apiPath`/api/store/${store.id}/subscription/pay`, { payment_type }),
    ...byNewRow({
      // Reads the receipts anew, as the cached list could predate the payment.
      read: () => readNow(receiptsQuery),
      // Receipts are told apart by their number, so a number that wasn't there before marks the
      // new payment.
      idOf: ({ receipt_number }) => receipt_number,
    }),
    movesMoney: true,
    // Kitchen and till read the subscription's state from the catalogue.
    refreshes: [
      storeQueries.owner(store.slug).queryKey,
      catalogueOf(store.slug),
      economyOf(store.id),
    ],
    success: 'Suscripción pagada',
    failure: 'Error al pagar suscripción',
  })
  // Covers a reading that is still under way or has failed, and an answer without fields. It must
  // stay below the hooks, which React requires in the same order at every render.
  if (!subscription || Object.keys(subscription).length === 0) return null

  return (
    <Section title="Suscripción">
      <Figures
        figures={[
          { label: 'Estado', value: <StatusBadge status={subscription.status} /> },
          { label: 'Vence', value: formatDate(subscription.annualDueDate) || 'N/A' },
          { label: 'Anual (🔥)', value: formatAmount(subscription.annualAmountFires) },
          { label: 'Mensual (🔥)', value: formatAmount(subscription.monthlyCommissionAmount) },
          { label: 'Total (🔥)', value: formatAmount(subscription.totalDue), isTotal: true },
        ]}
      />
      {subscription.canAfford === false && toNumber(subscription.totalDue) > 0 && (
        <Notice tone="warning">
          A la tienda le faltan Fuegos para este pago. Usa «Recargar tienda desde tu billetera».
        </Notice>
      )}
      <OpenOutcome of={payment}>{() => 'El pago de la suscripción.'}</OpenOutcome>
      <Button
        disabled={subscription.canAfford !== true || isFetching || payment.open !== undefined}
        isBusy={payment.isRunning}
        onClick={() => payment.run('all')}
      >
        Pagar suscripción + comisiones
      </Button>
      {receipts && receipts.length > 0 && (
        <>
          <h3 className="text-note font-semibold text-soft">Recibos recientes</h3>
          <Figures
            figures={receipts.slice(0, RECEIPTS_SHOWN).map(({ receipt_number, amount }) => ({
              label: receipt_number,
              value: formatFires(amount),
            }))}
          />
        </>
      )}
    </Section>
  )
}
