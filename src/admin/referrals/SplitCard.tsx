/*
 * Edits the percentages by which a commission is split and works out an actor's share from the
 * saved pot. The form starts from the split query through `splitValuesOf`, and its submit runs
 * `save`. Saving first checks that the stored split hasn't changed, then posts it and refreshes
 * the split and the statistics. `usePot` reads the same query, so the calculator follows a saved
 * change without being told.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { formatAmount, formatShortAmount } from '@/core/format'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import { MoneyField } from '@/ui/fields/MoneyField'
import { NumberField } from '@/ui/fields/NumberField'
import { Figures } from '@/ui/Figures'
import { TitledCard } from '@/ui/TitledCard'
import { type CommissionSplit, ROLE_BUCKETS } from '../referralRecords'
import { ActionButton } from '../shared/ActionButton'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import { REFERRAL_STATS, referralQueries } from './queries'
import { shareOfPayer, splitValuesOf, totalOf } from './splitValues'

/** The saved share of the chain of referrers in each commission, in percent. */
export const usePot = () =>
  splitValuesOf(useQuery(referralQueries.split).data?.config).referidos_pct

/** How each commission is split among the five lines. */
export function SplitCard() {
  const read = useQuery(referralQueries.split)
  // Reads the split anew instead of using `read`, whose data may be older than a colleague's
  // change. Both the form and `find` depend on this.
  const readStored = async () => splitValuesOf((await readNow(referralQueries.split)).config)
  const save = useAction({
    on: 'commission-split',
    does: 'save',
    // `form` is declared further down, which works because this runs only after the render has set
    // it. The written return type is needed too: `save` and `form` refer to each other, and
    // TypeScript couldn't infer either type without it.
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (split: CommissionSplit) => http.post<unknown>('/api/referrals/commission-split', split),
    refreshes: [referralQueries.split.queryKey, REFERRAL_STATS],
    // Tells whether the stored split equals the sent one; a single differing share makes it false.
    // Fields give text, so "12.5" is turned into 12.5 first. The comparison itself converts
    // nothing, so `splitValuesOf` has to go on giving numbers.
    find: async (sent) => {
      const now = await readStored()
      return ROLE_BUCKETS.every(({ share }) => toNumber(sent[share]) === now[share])
    },
    success: 'Split de comisiones actualizado',
    failure: 'Error al actualizar split de comisiones',
  })
  const form = useStoredForm<CommissionSplit>({
    stored: splitValuesOf(read.data?.config),
    readStored,
    // Until the split is read, the fields show the usual shares, which must not be saved.
    isReady: read.data !== undefined,
    send: save.run,
  })
  return (
    <TitledCard
      title="Split de comisiones"
      note="Editable y aplicado al cálculo de comisiones."
      unfold="Ver el split"
      beside={
        <ActionButton of={save} form={form} whom={null} busy="Guardando..." size="small">
          Guardar split
        </ActionButton>
      }
    >
      <Form
        form={form}
        label="Split de comisiones"
        className="grid grid-cols-2 gap-4 @lg:grid-cols-5"
      >
        {ROLE_BUCKETS.map(({ share, label }) => (
          <MoneyField
            key={share}
            isCompact
            label={`${label} (%)`}
            placeholder="0"
            {...form.field(share)}
            value={String(form.values[share])}
          />
        ))}
      </Form>
      <p>
        Total: <b>{formatShortAmount(totalOf(form.values))}%</b>
      </p>
      <PotCalculator />
    </TitledCard>
  )
}

/** Works out a user's share of their own commissions by their place in the chain. */
function PotCalculator() {
  // The saved pot, not the one being typed in the form above. Typing there changes the total at
  // once, but this figure only after the split query has new data.
  const pot = toNumber(usePot())
  // Both counts are a local trial and are never sent. They include the actor, hence the minimum of
  // 1 in the fields.
  const [above, setAbove] = useState(3)
  const [below, setBelow] = useState(1)
  return (
    <div className="grid gap-3">
      <p className="text-note text-soft">
        Modo referidos: pot={formatShortAmount(pot)}% y reparto 50/50 upstream + downstream (actor
        incluido).
      </p>
      <div className="grid gap-4 @md:grid-cols-2">
        <NumberField
          label="Upstream miembros (incluye actor)"
          min={1}
          value={above}
          onChange={setAbove}
        />
        <NumberField
          label="Downstream miembros (incluye actor)"
          min={1}
          value={below}
          onChange={setBelow}
        />
      </div>
      <Figures
        figures={[
          {
            label: 'Actor (solo referidos)',
            value: `${formatAmount(shareOfPayer(pot, above, below))}%`,
            isTotal: true,
          },
        ]}
      />
    </div>
  )
}
