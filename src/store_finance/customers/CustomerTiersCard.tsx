/*
 * Lists the customer tiers of a store and lets them be added, changed and deleted. The card reads
 * the tiers and swaps a row for TierEditor while its id is the edited one; NewTierForm stands
 * below the list. The three writes go through useWrite and name readsOfTiers as what to refresh,
 * so the list changes through a new read and not by hand.
 */
import { useQuery } from '@tanstack/react-query'
import { Check, Pencil, Trash2, X } from 'lucide-react'
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orFoundInPlace, orSentAgain } from '@/core/writes/orFoundInPlace'
import { rowNow } from '@/core/writes/storedNow'
import { readNow } from '@/core/writes/storedNow'
import { type FormOf, useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { customerQueries, type CustomerTier, readsOfTiers } from '@/store/people/customers'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { TextField } from '@/ui/fields/TextField'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/lists/List'
import { LoadedList } from '@/ui/lists/Loaded'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { percentOf } from './columns'

type TierValues = { name: string; discount: string }

/**
 * The form holds text, and the discount becomes a number again only when it is sent. Here 12.5
 * gives "12.5" and 10 gives "10".
 */
const valuesOf = ({ name, discount_percentage }: CustomerTier): TierValues => ({
  name,
  discount: String(toNumber(discount_percentage)),
})

const tiersPath = (storeId: WireId) => apiPath`/api/store/${storeId}/customer-tiers`
/**
 * Store 7 and tier 3 give "/api/store/7/customer-tiers/3".
 */
const tierPath = (storeId: WireId, { id }: CustomerTier) => tiersPath(storeId) + apiPath`/${id}`

/**
 * Asks readNow for the tiers instead of taking the list on screen, which may be older than the
 * write. The name has to match exactly, case and spaces included.
 */
const hasTierNamed = async (storeId: WireId, name: string) =>
  (await readNow(customerQueries.tiers(storeId))).some((tier) => tier.name === name)

const DiscountField = ({ form }: { form: FormOf<TierValues> }) => (
  <MoneyField
    label="Descuento"
    isLabelHidden
    isCompact
    sign="%"
    placeholder="0"
    className="w-28"
    {...form.field('discount')}
  />
)

export function CustomerTiersCard({ storeId }: { storeId: WireId }) {
  const tiers = useQuery(customerQueries.tiers(storeId))
  // One tier at a time is edited. onDone clears the id only if it is still that of the same tier,
  // so a save of tier A that ends after tier B was opened leaves B's editor alone.
  const [editedId, setEditedId] = useState<WireId | null>(null)
  const remove = useWrite({
    // A tier counts as deleted once no stored tier has its name.
    send: (tier: CustomerTier) =>
      orFoundInPlace(
        http.delete(tierPath(storeId, tier)),
        async () => !(await hasTierNamed(storeId, tier.name)),
      ),
    refreshes: readsOfTiers(storeId),
    success: 'Nivel eliminado',
    failure: 'Error al eliminar nivel',
  })
  return (
    <TitledCard title="Tipos de Cliente" note="(Descuentos aplicados en mercado y POS)">
      <LoadedList
        label="Niveles"
        read={tiers}
        failure="No pudimos cargar los niveles"
        skeleton={<QuietLine>Cargando niveles...</QuietLine>}
        empty="No hay niveles configurados"
      >
        {(tier) =>
          tier.id === editedId ? (
            <TierEditor
              key={tier.id}
              {...{ storeId, tier }}
              onDone={() => setEditedId((now) => (now === tier.id ? null : now))}
            />
          ) : (
            <ListRow
              key={tier.id}
              title={tier.name}
              note={`${percentOf(tier)} desc.`}
              end={tier.is_internal && <Badge>Sistema</Badge>}
              action={
                <span className="flex">
                  <IconButton
                    isPlain
                    label={`Editar ${tier.name ?? 'nivel'}`}
                    icon={<Pencil />}
                    onClick={() => setEditedId(tier.id)}
                  />
                  {!tier.is_internal && (
                    <IconButton
                      isPlain
                      label={`Eliminar ${tier.name ?? 'nivel'}`}
                      icon={<Trash2 />}
                      disabled={remove.isRunning}
                      onClick={() =>
                        window.confirm(`¿Eliminar el nivel "${tier.name}"?`) &&
                        void remove.run(tier)
                      }
                    />
                  )}
                </span>
              }
            />
          )
        }
      </LoadedList>
      <NewTierForm storeId={storeId} />
      <p className="text-note text-faint">
        Los descuentos se aplican automáticamente en el mercado y al facturar en POS.
      </p>
    </TitledCard>
  )
}

/**
 * Stands in the list in place of the tier's row. An internal tier can change its discount but not
 * its name: the field is disabled, and the name is left out of the request.
 */
function TierEditor({
  storeId,
  tier,
  onDone,
}: {
  storeId: WireId
  tier: CustomerTier
  onDone: () => void
}) {
  const update = useWrite({
    send: (changes: Partial<TierValues>) =>
      orSentAgain(async () => {
        // The stored row is the base, and the changed fields go over it. If the name became "VIP"
        // elsewhere while only the discount was set to "15" here, "VIP" and 15 are sent; the row
        // from the screen would bring the old name back. The read is inside the function given to
        // orSentAgain, so each call of it starts from a fresh row.
        const today = valuesOf(await rowNow(customerQueries.tiers(storeId), tier))
        const { name, discount } = { ...today, ...changes }
        // undefined drops out of a JSON body, so the name of an internal tier isn't part of the
        // PATCH.
        return http.patch(tierPath(storeId, tier), {
          name: tier.is_internal ? undefined : name,
          discount_percentage: toNumber(discount),
        })
      }),
    refreshes: readsOfTiers(storeId),
    success: 'Nivel actualizado',
    failure: 'Error al actualizar nivel',
    onSuccess: onDone,
  })
  const form = useForm({
    initial: valuesOf(tier),
    dropsWork: true,
    // The first argument, with all values, is ignored: fields that weren't changed must come from
    // the stored row.
    send: (_, changes) => update.run(changes),
  })
  return (
    <li className="p-3">
      <Form
        form={form}
        label={`Editar ${tier.name ?? 'nivel'}`}
        className="flex flex-wrap items-center gap-2"
      >
        <TextField
          label="Nombre del nivel"
          placeholder="Nombre del nivel"
          isLabelHidden
          className="grow basis-full"
          disabled={tier.is_internal}
          {...form.field('name')}
        />
        <DiscountField form={form} />
        <IconButton
          isMain
          type="submit"
          className="ml-auto"
          label="Guardar nivel"
          icon={<Check />}
          disabled={form.isSending}
        />
        <IconButton label="Cancelar" icon={<X />} onClick={onDone} />
      </Form>
    </li>
  )
}

function NewTierForm({ storeId }: { storeId: WireId }) {
  // The trimmed name is both sent and looked for. With " VIP " as typed, the look-up would not
  // match a stored "VIP".
  const create = useWrite({
    send: ({ name, discount }: TierValues) =>
      orFoundAsNew(
        http.post<unknown>(tiersPath(storeId), {
          name: name.trim(),
          discount_percentage: toNumber(discount),
        }),
        name.trim(),
        customerQueries.tiers(storeId),
      ),
    refreshes: readsOfTiers(storeId),
    success: 'Nivel de cliente creado',
    failure: 'Error al crear nivel',
  })
  const form = useForm({
    initial: { name: '', discount: '0' },
    dropsWork: true,
    // A failed write gives false, which && passes on without the reset, so the typed values stay
    // for another try. After a success the form is empty for the next tier.
    send: async (typed): Promise<void | false> => (await create.run(typed)) && form.reset(),
  })
  return (
    <Form form={form} label="Nuevo nivel" className="flex flex-wrap items-end gap-2">
      <TextField
        label="Agregar nuevo nivel"
        placeholder="Nombre del nivel (ej: VIP, Mayorista...)"
        className="grow basis-full"
        {...form.field('name')}
      />
      <DiscountField form={form} />
      <Button
        look="quiet"
        className="grow"
        {...form.submitButton}
        disabled={!form.values.name.trim()}
      >
        Agregar
      </Button>
    </Form>
  )
}
