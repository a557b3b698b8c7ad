/*
 * Keeps the set of ticked customers and offers two ways to move them: a field with all tiers and a
 * button for the old customers' tier. Both end in the same write, `move`, which posts the ticked
 * ids with the tier's id. After a success the customers are read again and the ticks are cleared.
 */
import { useState } from 'react'
import { apiPath, http } from '@/core/net/http'
import { sameId, type WireId } from '@/core/wire'
import { useWrite } from '@/core/writes/useWrite'
import { type CustomerTier, OLD_CUSTOMERS_TIER, readsOfCustomers } from '@/store/people/customers'
import { Button } from '@/ui/Button'
import { SelectField } from '@/ui/fields/SelectField'
import { hasFailed, type Read, Retry } from '@/ui/lists/Loaded'
import type { Selection } from '@/ui/lists/TableBar'
import { toast } from '@/ui/overlays/toast'
import { tierOptions } from './listControls'

/** The ticked customers, and the controls that move them to another tier. */
export function useTierSelection(storeId: WireId, tiers: Read<CustomerTier[]>): Selection {
  const [keys, setKeys] = useState(new Set<WireId>())
  // `send` takes the ids from `keys` at the time it runs, so the caller passes just the tier.
  // Clearing the set is left to `onSuccess`: after a failure the ticks remain and the move can be
  // tried again.
  const move = useWrite({
    send: ({ id }: CustomerTier) =>
      http.post<{ affected: number }>(apiPath`/api/store/${storeId}/customers/bulk-tier`, {
        tier_id: id,
        user_ids: [...keys],
      }),
    refreshes: readsOfCustomers(storeId),
    success: ({ affected }) => `${affected} clientes actualizados`,
    failure: 'Error al actualizar niveles',
    onSuccess: () => setKeys(new Set()),
  })
  // Choosing an option moves the customers at once. The field's value is fixed to the empty one,
  // so it shows its placeholder again and works like a menu.
  const moveTo = (tierId: string) => {
    const tier = tiers.data?.find(({ id }) => sameId(id, tierId))
    if (tier) void move.run(tier)
  }
  // Finds the tier by name, since its id differs from the option's fixed label. A store without
  // such a tier gets a message and nothing is sent.
  const markAsOld = () => {
    const tier = tiers.data?.find(({ name }) => name === OLD_CUSTOMERS_TIER)
    if (tier) void move.run(tier)
    else toast.error(`No existe el nivel "${OLD_CUSTOMERS_TIER}"`)
  }
  // Blocks a second move while one runs, and any move before there are tiers to look up.
  const disabled = move.isRunning || !tiers.data
  const actions = hasFailed(tiers) ? (
    <span className="text-note text-soft">
      No pudimos cargar los niveles.
      <Retry read={tiers} look="plain" />
    </span>
  ) : (
    <div className="flex flex-wrap items-center gap-2 @max-lg:w-full @max-lg:pb-2 @max-lg:*:grow">
      <SelectField
        label="Cambiar nivel"
        isLabelHidden
        placeholder="Cambiar nivel..."
        className="[&_select]:min-h-11 [&_select]:py-0"
        options={tierOptions(tiers.data)}
        value=""
        disabled={disabled}
        onChange={moveTo}
      />
      <Button look="quiet" size="small" disabled={disabled} onClick={markAsOld}>
        Marcar como {OLD_CUSTOMERS_TIER}
      </Button>
    </div>
  )
  return { keys, onChange: setKeys, actions, isAllOnePage: true, clearLabel: 'Limpiar selección' }
}
