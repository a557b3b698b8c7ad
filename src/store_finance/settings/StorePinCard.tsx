/*
 * Sets a store's PIN or changes it, depending on whether the back end says that there is one. That
 * status decides the fields shown, the address posted to and the messages. A successful save reads
 * the status again, which turns the card from setting to changing, and empties the form.
 */
import { useQuery } from '@tanstack/react-query'
import { SupportLink } from '@/core/links/SupportLink'
import { showFailure, statusOf } from '@/core/net/failures'
import { apiPath, http } from '@/core/net/http'
import type { WireId } from '@/core/wire'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { storeQueries } from '@/store/storeQueries'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'

/**
 * The keys are sent as they are, so they must match the names that the back end reads.
 */
const NOTHING_TYPED = { current_pin: '', new_pin: '', new_pin_confirm: '' }

const MAY_HAVE_CHANGED = 'Puede que la clave ya haya cambiado'

/**
 * The keys are also the last part of the posted address, so they aren't free to be renamed.
 */
const STEPS = {
  set: {
    button: 'Configurar clave',
    busy: 'Guardando…',
    success: 'Clave de tienda configurada',
    failure: 'No se pudo configurar la clave de tienda',
  },
  change: {
    button: 'Cambiar clave',
    busy: 'Actualizando…',
    success: 'Clave de tienda actualizada',
    failure: 'No se pudo actualizar la clave de tienda',
  },
}

/** Sets the PIN that gifts and losses ask for. All its rules are in the back end. */
export function StorePinCard({ storeId }: { storeId: WireId }) {
  const statusQuery = storeQueries.pinStatus(storeId)
  const status = useQuery(statusQuery)
  // Also false while the status is loading or couldn't be read; the card then offers the fields
  // for a first PIN.
  const hasPin = status.data?.has_pin === true
  const step = hasPin ? 'change' : 'set'
  const { button, busy, success, failure } = STEPS[step]
  const save = useWrite({
    // current_pin is split off so that a first PIN is sent without it. After a lost answer, only a
    // first PIN can be confirmed by reading the status: has_pin goes from false to true. For a
    // change it is true before and after and proves nothing, so the check gives false. It also
    // needs a status that was loaded before the save.
    send: ({ current_pin, ...next }: typeof NOTHING_TYPED) =>
      orFoundInPlace(
        http.post(
          apiPath`/api/store/${storeId}/security/pin/${step}`,
          hasPin ? { current_pin, ...next } : next,
        ),
        async () => status.data && !hasPin && (await readNow(statusQuery)).has_pin,
      ),
    refreshes: [statusQuery.queryKey],
    success,
    failure: null,
    // After a lost answer either PIN may be valid, as no read tells which: so it doesn't say "failed".
    onFailure: (error) =>
      showFailure(error, hasPin && statusOf(error) === undefined ? MAY_HAVE_CHANGED : failure),
  })
  const form = useForm({
    initial: NOTHING_TYPED,
    dropsWork: true,
    // The form is reset only after a successful save; after a failure the typed values stay, so
    // that the user can try again.
    send: async (typed): Promise<void | false> => (await save.run(typed)) && form.reset(),
  })
  // The label is hidden but still there for screen readers, while the placeholder shows the same
  // words.
  const field = (name: keyof typeof NOTHING_TYPED, label: string) => (
    <TextField
      {...form.field(name)}
      type="password"
      // Keeps the browser from filling in the password of the user's account.
      autoComplete="new-password"
      label={label}
      placeholder={label}
      isLabelHidden
    />
  )
  return (
    <TitledCard
      title="Seguridad de tienda"
      beside={
        <Badge tone={hasPin ? 'good' : 'neutral'}>
          {status.isPending ? 'Cargando…' : hasPin ? 'Clave configurada' : 'Sin clave'}
        </Badge>
      }
    >
      <Form form={form} className="flex flex-col gap-3 @2xl:flex-row @2xl:[&>div]:flex-1">
        {hasPin && field('current_pin', 'Clave actual')}
        {field('new_pin', 'Nueva clave')}
        {field('new_pin_confirm', 'Confirmar nueva clave')}
        <Button look="quiet" {...form.submitButton}>
          {form.isSending ? busy : button}
        </Button>
      </Form>
      {hasPin && (
        // Only support can remove a PIN, for example after the store was sold.
        <p className="text-note text-soft">
          ¿No sabes la clave actual? <SupportLink />
        </p>
      )}
    </TitledCard>
  )
}
