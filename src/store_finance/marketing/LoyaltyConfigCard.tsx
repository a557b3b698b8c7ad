/*
 * Shows a store's loyalty programme and saves changes to it. The card reads the programme and
 * passes it to the form once loaded. On submit, the form hands its changes to the write, which
 * lays them over a fresh reading, sends the whole programme and returns what it sent. That result
 * goes into the query cache, from which the form gets its saved values again. Both directions of
 * conversion, stored to fields and fields to stored, come from the values module.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { isSame, useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import type { StoreLoyaltyConfig } from '@/store/records'
import { storeQueries } from '@/store/storeQueries'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Checkbox } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { QuietLine, TitledCard } from '@/ui/TitledCard'
import { loyaltyUpdateOf, loyaltyValuesOf } from './values'

const TYPES = [
  { value: 'per_order', label: '1 fuego por compra (independiente de la cantidad)' },
  { value: 'per_product', label: '1 fuego por cada producto distinto en la orden' },
  { value: 'per_share', label: '1 fuego por compartir el link de la tienda' },
] as const

/** The form is shown only once the programme was read, so that its defaults can't replace it. */
export function LoyaltyConfigCard({ storeId }: { storeId: WireId }) {
  const loyalty = useQuery(storeQueries.loyalty(storeId))
  return (
    <TitledCard
      title="Fidelización (Fuegos)"
      note="Configura cómo esta tienda entrega Fuegos a sus clientes por compras o por compartir el link."
    >
      <Loaded
        read={loyalty}
        failure="No se pudo cargar la configuración de fidelización."
        skeleton={<QuietLine>Cargando configuración de fidelización…</QuietLine>}
      >
        {(saved) => <LoyaltyForm {...{ storeId, saved }} />}
      </Loaded>
    </TitledCard>
  )
}

function LoyaltyForm({ storeId, saved }: { storeId: WireId; saved: StoreLoyaltyConfig }) {
  const queryClient = useQueryClient()
  const query = storeQueries.loyalty(storeId)
  const { queryKey } = query
  const form = useForm({
    initial: loyaltyValuesOf(saved),
    // save is declared further down, which works because this function runs on submit, when both
    // constants are set. The two need each other: save resets this form when it succeeds.
    send: (_, changes): Promise<boolean> => save.run(changes),
  })
  const save = useWrite({
    send: async (changes: Partial<typeof form.values>) => {
      // The whole programme is sent, so it is made from the stored one: others may have changed it meanwhile.
      const today = await storedNow(query)
      // The typed changes win over the stored values, and the rest stays as stored: if a colleague
      // set the reward to 3 while only the type was changed here, the new type goes out with 3.
      const update = loyaltyUpdateOf({ ...loyaltyValuesOf(today), ...changes }, today)
      await orFoundInPlace(
        http.put<unknown>(apiPath`/api/store/${storeId}/loyalty`, update),
        async () => {
          // Tells whether the programme now stored equals the one sent. Both sides are put through
          // loyaltyUpdateOf, so that they are compared in the same shape.
          const now = await storedNow(query)
          return isSame(loyaltyUpdateOf(loyaltyValuesOf(now), now), update)
        },
      )
      return update
    },
    refreshes: [queryKey],
    success: 'Fidelización actualizada',
    failure: 'Error al actualizar fidelización',
    // The fields then show what was saved: 2 where 2,9 was typed.
    onSuccess(update) {
      // Must come before the reset, as the form's initial values are made from the cached
      // programme. Spreading saved first keeps the fields that the update doesn't carry.
      queryClient.setQueryData(queryKey, { ...saved, ...update })
      form.reset()
    },
  })
  // Switching the programme off locks the other fields but not the checkbox, which is locked only
  // while sending; otherwise it couldn't be switched on again.
  const disabled = form.isSending || !form.values.isEnabled
  // Follows the choice in the form, not the stored one, so the label and the limit field change
  // before anything is saved.
  const isPerShare = form.values.type === 'per_share'
  const whole = { type: 'number', inputMode: 'numeric', min: 1, step: 1, disabled } as const
  return (
    <Form
      form={form}
      label="Fidelización"
      className="grid grid-cols-1 items-end gap-4 @lg:grid-cols-2"
    >
      <Checkbox
        label="Activar programa de fidelización para esta tienda"
        className="col-span-full"
        disabled={form.isSending}
        {...form.toggle('isEnabled')}
      />
      <SelectField
        label="Tipo de fidelización"
        options={TYPES}
        disabled={disabled}
        className={isPerShare ? 'col-span-full' : undefined}
        {...form.field('type')}
      />
      <TextField
        label={isPerShare ? 'Fuegos por compartir' : 'Fuegos por evento'}
        {...whole}
        {...form.field('reward')}
      />
      {isPerShare && (
        <TextField
          label="Límite de compartidos por usuario"
          {...whole}
          {...form.field('shareLimit')}
        />
      )}
      <Button look="quiet" className="col-span-full @lg:justify-self-end" {...form.submitButton}>
        {form.isSending ? 'Guardando…' : 'Guardar fidelización'}
      </Button>
    </Form>
  )
}
