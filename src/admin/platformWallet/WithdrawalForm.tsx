/*
 * Sends a withdrawal and clears the form once it succeeds. The form turns its texts into a
 * withdrawal and hands it to the action, which posts it and then refreshes the wallet and the
 * platform's figures. The two refer to each other: the form's send runs the action, and the
 * action's success resets the form.
 */
import { formatFires } from '@/core/format'
import { asNumber, wireRecord } from '@/core/kept'
import { http } from '@/core/net/http'
import { toCents, toNumber } from '@/core/numbers'
import { OWNER_IDENTITIES } from '@/core/settings'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import type { PlatformMovement, PlatformWithdrawal } from '../platformRecords'
import { ADMIN_STATS } from '../queries'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { platformWalletQuery } from './queries'

/** Withdraws Fires from the platform's wallet. The back end decides who may do that. */
export function WithdrawalForm() {
  const withdraw = useAction({
    on: 'platform-wallet',
    does: 'withdraw',
    input: wireRecord<PlatformWithdrawal>({ amount_fires: asNumber }),
    send: (withdrawal: PlatformWithdrawal) =>
      http.post<unknown>('/api/admin/platform-wallet/withdraw', withdrawal),
    refreshes: [platformWalletQuery.queryKey, ADMIN_STATS],
    // A withdrawal has no id of its own, so after a lost answer the movements are checked.
    ...byNewRow<PlatformWithdrawal, PlatformMovement, unknown>({
      // The wallet's answer may come without movements; an empty list then means that nothing can
      // match.
      read: async () => (await readNow(platformWalletQuery)).transactions ?? [],
      // Amounts are compared in cents and without the sign, as a movement may be stored as
      // negative: a withdrawal of 12.5 matches both -12.5 and 12.5. Whole cents also avoid the
      // tiny differences of fractions.
      fits: ({ amount_fires }, sent) =>
        Math.abs(toCents(amount_fires)) === toCents(sent.amount_fires),
    }),
    success: 'Retiro realizado',
    failure: 'Error al retirar',
    // The form is declared further down. This works because the function runs only after a
    // withdrawal, when the form exists.
    onSuccess: () => form.reset(),
  })
  const form = useForm({
    initial: { amount: '', destination: '', notes: '' },
    dropsWork: true,
    // The fields hold text, so the amount becomes a number here, and fields left empty are sent as
    // null.
    send: ({ amount, destination, notes }) =>
      withdraw.run({
        amount_fires: toNumber(amount),
        destination: destination || null,
        notes: notes || null,
      }),
  })
  return (
    <TitledCard
      title="Retirar"
      note={`Solo el usuario autorizado puede ejecutar el retiro (tg_id ${OWNER_IDENTITIES[0] ?? ''}).`}
    >
      <Form form={form} label="Retirar" isClosed={withdraw.isClosed}>
        <MoneyField label="Monto (🔥)" sign="🔥" {...form.field('amount')} />
        <TextField
          label="Destino"
          placeholder="Ej: Binance, Efectivo, etc"
          {...form.field('destination')}
        />
        <TextField label="Notas" placeholder="Motivo / referencia" {...form.field('notes')} />
      </Form>
      <OpenOutcome of={withdraw}>
        {({ input }) => `El retiro de ${formatFires(input.amount_fires)} que enviaste`}
      </OpenOutcome>
      <ActionButton of={withdraw} form={form} whom={null} busy="Procesando…">
        Retirar
      </ActionButton>
    </TitledCard>
  )
}
