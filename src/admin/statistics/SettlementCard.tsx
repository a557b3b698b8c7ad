/*
 * Lets the owner pay out what a pool owes for one kind of operation, with a message to the users.
 * The chosen pool, source and operation type drive three things that must stay in step: the form's
 * values, the preview read from the back end, and the operation key sent with the payment.
 * Submitting the form runs the action, which reads the pending amount, posts the payment, and can
 * tell from a later read whether it went through. The button stays disabled until the preview says
 * that the pool can settle and the message has text.
 */
import { useQuery } from '@tanstack/react-query'
import { Send } from 'lucide-react'
import { useState } from 'react'
import { formatAmount, formatCount } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { LateSuggestField } from '@/core/screens/LateSuggestField'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { Badge } from '@/ui/Badge'
import { cx } from '@/ui/cx'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { TitledCard } from '@/ui/TitledCard'
import type { PoolName, PoolSettlement, SettlementPreview } from '../platformRecords'
import { ADMIN_STATS } from '../queries'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { type Payable, SETTLEMENT_PREVIEWS, settlementPreview } from './queries'
import { useSettlementKey } from './useSettlementKey'

const POOLS: { value: PoolName; label: string }[] = [
  { value: 'transport_pool', label: 'Transporte' },
  { value: 'games_pool', label: 'Juegos' },
  { value: 'transactions_pool', label: 'Transacciones' },
  { value: 'tarvoqor_commissions', label: 'TarvoQOR' },
]
/** The operation types of each source. Others can be typed. */
const OPERATIONS: Record<string, string[]> = {
  transfer: ['transfer'],
  transport: ['transport'],
  bingo_room: ['bingo_room', 'caida_room', 'poker_room', 'roulette_room', 'tictactoe_room'],
  raffle_fire_room: ['raffle_fire_room', 'raffle_creation_fee'],
  store: ['order', 'subscription'],
}
/**
 * Built from the keys of OPERATIONS, so each source on offer has a list of suggestions. The lookup
 * `OPERATIONS[source]!` in the form relies on this, and a source offered without an entry there
 * would pass undefined to the field.
 */
const SOURCES = Object.keys(OPERATIONS).map((source) => ({ value: source, label: source }))
/**
 * Starts both the key and the form. If the two began with different choices, the first key would
 * be stored under a payment other than the one on screen.
 */
const FIRST: Payable = { pool: 'transport_pool', source: 'transfer', operation_type: 'transfer' }

/** Pays out of a pool what users are owed. Each gets a message, and claims the Fires there. */
export function SettlementCard({ ownerId }: { ownerId: string }) {
  const id = useSettlementKey(FIRST)
  const create = useAction({
    on: 'pool-settlement',
    does: 'create',
    // Takes the pending amount from a fresh read, as the starting point with which `find` compares
    // a later one. The body's message and key are spread in too, but settlementPreview picks out
    // only pool, source and operation type, so this has the same query key as the preview on
    // screen.
    before: async ({ pool, body }: { pool: PoolName; body: PoolSettlement }) =>
      toNumber((await readNow(settlementPreview({ pool, ...body }))).pending_amount),
    send: ({ pool, body }) =>
      http.post<{ message?: string }>(
        apiPath`/api/admin/platform-wallet/${pool}/create-settlement`,
        body,
      ),
    // The button stays closed until these are read, as the old preview would offer the same payment again.
    refreshes: [SETTLEMENT_PREVIEWS, ADMIN_STATS],
    // A payment covers all that is owed, so a smaller sum means that it worked.
    find: async ({ pool, body }, pending) => {
      // With 120 pending before the payment, a read of 0 gives the message, since 0 < 120. Another
      // read of 120 gives false, so the payment isn't reported as made.
      const now = await readNow(settlementPreview({ pool, ...body }))
      return toNumber(now.pending_amount) < pending && { message: 'Settlement creado' }
    },
    // A reply may come without a message, and the fallback keeps the word "undefined" out of the
    // text.
    success: ({ message }) => `✅ ${message ?? ''}`,
    failure: 'Error al crear settlement',
    onSuccess: id.renew,
  })
  const form = useForm({
    initial: {
      ...FIRST,
      message: 'Has recibido una comisión de {{amount}} fuegos. Haz clic para aceptarla.',
    },
    dropsWork: true,
    // The key comes from its own hook and not from the form's values, so a key that was typed or
    // renewed is the one sent. It stays the same for another try of the same payment, and is
    // renewed only after a success or when its field is emptied.
    send: ({ pool, source, operation_type, message }) =>
      create.run({
        pool,
        body: { source, operation_type, message_text: message, client_operation_id: id.key },
      }),
  })
  const { pool, source, operation_type, message } = form.values
  const [isSuggesting, setIsSuggesting] = useState(false)
  // An empty operation type turns this query off. There is then no preview to show, and the button
  // stays disabled.
  const preview = useQuery(settlementPreview({ pool, source, operation_type }))
  // Changes of pool, source or operation type go through here, because the form and the key must
  // name the same payment. `change` is spread last and so wins over the current values: from the
  // first choice, `{ pool: 'games_pool' }` gives the name games_pool/transfer/transfer. Going back
  // to an earlier choice finds its key again, unless a renewal has dropped the stored keys since.
  // Choosing a source changes the suggestions but leaves the operation type as it is.
  const choose = (change: Partial<Payable>) => {
    form.set(change)
    id.choose({ pool, source, operation_type, ...change })
  }

  return (
    <TitledCard
      title="Settlement Manual (por Pool)"
      note={`Solo autorizado para tg_id ${ownerId}.`}
    >
      <Form form={form} label="Settlement Manual">
        <SegmentedChoice
          isLabelHidden
          label="Pool"
          options={POOLS}
          value={pool}
          onChange={(next) => choose({ pool: next })}
          className="text-note max-sm:[&_label]:px-1!"
        />
        <div className="grid gap-3 sm:grid-cols-2">
          <SelectField
            label="Source"
            options={SOURCES}
            value={source}
            onChange={(next) => choose({ source: next })}
          />
          <LateSuggestField<string>
            label="Operation Type"
            placeholder="transfer | transport | bingo_room"
            autoCapitalize="none"
            value={operation_type}
            onChange={(next) => choose({ operation_type: next })}
            suggestions={OPERATIONS[source]!}
            keyOf={(type) => type}
            renderSuggestion={(type) => type}
            onChoose={(type) => choose({ operation_type: type })}
            isOpen={isSuggesting}
            onOpenChange={setIsSuggesting}
          />
        </div>
        {preview.data && <PoolState of={preview.data} what={`${source} / ${operation_type}`} />}
        {hasFailed(preview) && (
          <ReadFailure read={preview} failure="No pudimos leer el estado del pool" />
        )}
        <TextArea
          label="Mensaje para los usuarios (usa {{amount}} para el monto)"
          placeholder="Has recibido una comisión de {{amount}} fuegos..."
          {...form.field('message')}
        />
        <TextField
          label="Client Operation ID (idempotencia)"
          className="[&_input]:font-mono"
          value={id.key}
          onChange={id.type}
        />
        <OpenOutcome of={create}>
          {({ input: { body } }) =>
            `El settlement de ${body.source}, con el ID ${body.client_operation_id}`
          }
        </OpenOutcome>
        <ActionButton
          of={create}
          form={form}
          whom={null}
          icon={<Send />}
          busy="Creando mensajes..."
          disabled={!preview.data?.can_settle || message === ''}
        >
          Crear Settlement y Notificar
        </ActionButton>
      </Form>
    </TitledCard>
  )
}

function PoolState({
  of: { can_settle, pool_balance, pending_amount, pending_count },
  what,
}: {
  of: SettlementPreview
  /**
   * Names the source and operation type in the text for a pool with nothing pending.
   */
  what: string
}) {
  const figures = [
    ['Saldo Pool', `🔥 ${formatAmount(pool_balance)}`],
    ['Pendiente', `🔥 ${formatAmount(pending_amount)}`],
    ['Beneficiarios', `${formatCount(pending_count)} usuarios`],
  ]
  // Separates two reasons for not settling. With can_settle false and 0 pending, there is nothing
  // to pay and the box is neutral. With can_settle false and 50 pending, it reports too low a
  // balance. can_settle is tested first wherever the colour and the text are chosen, so this
  // matters only when it is false.
  const isIdle = !can_settle && toNumber(pending_amount) === 0
  return (
    <div
      role="status"
      className={cx(
        'tint grid gap-3 rounded-field p-4',
        can_settle ? 'text-good' : isIdle ? 'text-soft' : 'text-bad',
      )}
    >
      <div className="flex flex-wrap items-center justify-between gap-2">
        <h4 className="font-semibold text-ink">Estado del Pool</h4>
        <Badge tone={can_settle ? 'good' : isIdle ? 'neutral' : 'bad'}>
          {can_settle
            ? '✅ Listo para distribuir'
            : isIdle
              ? `Nada pendiente para ${what}`
              : '❌ Saldo insuficiente'}
        </Badge>
      </div>
      <dl className="grid grid-cols-3 gap-3 text-ink">
        {figures.map(([label, value]) => (
          <div key={label}>
            <dt className="text-note text-soft">{label}</dt>
            <dd className="font-semibold">{value}</dd>
          </div>
        ))}
      </dl>
    </div>
  )
}
