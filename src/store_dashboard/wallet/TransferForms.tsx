/*
 * Draws the three forms that move Fuegos: from the owner's wallet to the store, from the store to
 * an owner, and out of the platform. Each takes the form and operation made by its hook in the
 * parent, so nothing typed is held here. What they read themselves is the staff to choose an owner
 * from and the list of past requests. Each form also shows the outcome of an operation that is
 * still open.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatDateTime, formatFires, withAside } from '@/core/format'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { LAST_WITHDRAWALS, storeWalletQueries } from '@/store/money/storeWallet'
import { toldApart } from '@/store/people/toldApart'
import { storeQueries } from '@/store/storeQueries'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { EarlierButton } from '@/ui/lists/EarlierButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { LoadingNote } from '../frame/LoadingNote'
import type { useDeposit, useExternalWithdrawal, useOwnerWithdrawal } from './useWalletActions'

/**
 * This form alone offers to retry or discard an open operation, so its text tells the owner what
 * either means. On the submit button, `disabled` stands after the spread and so overrides whatever
 * the form would set: `canSend` alone decides.
 */
export function Deposit({
  form,
  operation,
  ownerFiresBalance,
  canSend,
}: ReturnType<typeof useDeposit>) {
  const all = String(Math.max(0, Math.floor(ownerFiresBalance)))
  // Pairs of label and amount. For the fixed ones both are the same text; pressing one only fills
  // the field, and sending remains a separate step.
  const quickAmounts = [...['100', '500', '1000'].map((amount) => [amount, amount]), ['Todo', all]]
  return (
    <Section title="Recargar tienda desde tu billetera">
      <Form form={form} label="Recargar tienda" className="grid gap-3">
        <p className="text-note text-soft">
          Transfiere Fuegos de tu wallet personal a esta tienda. Sin comisión.
        </p>
        <p className="text-soft">
          Tu saldo personal: <strong className="text-ink">{formatFires(ownerFiresBalance)}</strong>
        </p>
        <MoneyField label="Monto a transferir (🔥)" sign="🔥" {...form.field('amount')} />
        <div className="grid grid-cols-4 gap-2">
          {quickAmounts.map(([label, amount]) => (
            <Button key={label} look="quiet" size="small" onClick={() => form.set({ amount })}>
              {label}
            </Button>
          ))}
        </div>
        <OpenOutcome of={operation} action="Reintentar" onDiscard={operation.discard}>
          {(amount) =>
            `La recarga de ${formatFires(amount)}. Reintentarla no la cobra dos veces. Antes de descartarla, revisa los movimientos.`
          }
        </OpenOutcome>
        <Button {...form.submitButton} disabled={!canSend}>
          Transferir a tienda
        </Button>
      </Form>
    </Section>
  )
}

/**
 * The operation's input is an object here, so its amount is taken out for the message, whereas the
 * deposit's input is the bare amount.
 */
export function OwnerWithdrawal({
  storeId,
  form,
  operation,
}: { storeId: WireId } & ReturnType<typeof useOwnerWithdrawal>) {
  // Of this list, only the roles 'owner' and 'admin' can receive a withdrawal. A person without
  // `is_active` still counts as active, since only an exact false excludes.
  const { data: staff } = useQuery(storeQueries.staff(storeId))
  // The list still holds staff who have left the store.
  const owners = staff?.filter(
    ({ role, is_active }) => ['owner', 'admin'].includes(role) && is_active !== false,
  )
  // Hides the whole section while the staff is being read, if that fails, and if nobody qualifies.
  // Below this line `owners` is known to hold at least one person.
  if (!owners?.length) return null
  // The first name that isn't empty is used: with an empty `user_name` and the username 'ana', the
  // person is called 'ana'. The id comes last, for someone with no name or email. The role is
  // added to the label as an aside.
  const called = toldApart(
    owners,
    ({ user_id, user_name, username, email }) => user_name || username || email || user_id,
  )
  return (
    <Section title="Retirar Fuegos a dueño">
      <Form form={form} label="Retirar a dueño" className="grid gap-3">
        <SelectField
          label="Selecciona dueño"
          placeholder="Selecciona un dueño"
          options={owners.map((owner) => ({
            value: owner.user_id ?? '',
            label: withAside(called(owner), owner.role),
          }))}
          {...form.field('ownerId')}
        />
        <MoneyField label="Monto a retirar (🔥)" sign="🔥" {...form.field('amount')} />
        <OpenOutcome of={operation}>
          {({ amount_fires }) => `El retiro de ${formatFires(amount_fires)}.`}
        </OpenOutcome>
        <Button look="quiet" {...form.submitButton}>
          Retirar a dueño
        </Button>
      </Form>
    </Section>
  )
}

/**
 * The fields close with the operation through `isClosed`. The outcome and the submit button are
 * placed after the form and not inside it.
 */
export function ExternalWithdrawal({
  storeId,
  form,
  operation,
}: { storeId: WireId } & ReturnType<typeof useExternalWithdrawal>) {
  // Starts at one page and grows by the same amount with each press: one page, two pages, three.
  // It lasts only as long as this section is mounted.
  const [limit, setLimit] = useState(LAST_WITHDRAWALS)
  // The limit is passed to the query, so a press asks for the longer list as a whole and doesn't
  // append to the one at hand. A stale time of 0 has the requests read again whenever the section
  // is mounted, as their status can change elsewhere.
  const requests = useQuery({
    ...storeWalletQueries.externalWithdrawals(storeId, limit),
    staleTime: 0,
  })
  // In each request's note, missing details are dropped before joining, so a request without a
  // bank shows date, account and id number with no doubled separator. A request without a status
  // is shown as 'pending'.
  return (
    <Section title="Retiro fuera de la plataforma (0% comisión)">
      <Form form={form} label="Retiro externo" isClosed={operation.isClosed} className="grid gap-3">
        <MoneyField label="Monto (🔥)" sign="🔥" {...form.field('amount')} />
        <TextField label="Banco" {...form.field('bank')} />
        <div className="grid grid-cols-2 gap-3">
          <TextField label="Cédula/RIF" {...form.field('id_number')} />
          <TextField label="Teléfono" type="tel" {...form.field('phone')} />
        </div>
        <TextField label="Cuenta / Pago móvil" {...form.field('account')} />
        <TextField label="Notas" {...form.field('notes')} />
      </Form>
      <OpenOutcome of={operation}>
        {({ amount_fires }) => `La solicitud de ${formatFires(amount_fires)}.`}
      </OpenOutcome>
      <Button look="quiet" {...form.submitButton}>
        Crear solicitud
      </Button>
      <LoadedList
        read={requests}
        label="Solicitudes"
        skeleton={<LoadingNote>Cargando solicitudes…</LoadingNote>}
        failure="No se pudieron cargar las solicitudes."
        empty={<p className="text-center text-note text-faint">Sin solicitudes.</p>}
      >
        {({ id, amount_fires, created_at, status, payout_details: to }) => (
          <ListRow
            key={id}
            title={formatFires(amount_fires)}
            // Names the receiving account: several people can ask for a withdrawal, each to their own.
            note={[formatDateTime(created_at), to?.bank, to?.account, to?.id_number]
              .filter(Boolean)
              .join(' • ')}
            end={<Badge>{status || 'pending'}</Badge>}
          />
        )}
      </LoadedList>
      <EarlierButton
        read={requests}
        limit={limit}
        onPress={() => setLimit(limit + LAST_WITHDRAWALS)}
      />
    </Section>
  )
}
