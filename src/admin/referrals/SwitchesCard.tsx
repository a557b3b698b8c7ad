/*
 * Edits the switches of the referral programme: the main one and one per commission source.
 * `useSwitches` ties the config query, the form and two actions together, and `SwitchesCard` only
 * draws what it returns. Both actions post the whole set of switches to the same address; one
 * sends the ticks, the other sends all of them on. Each first checks that the stored config is
 * unchanged and afterwards refreshes config and statistics.
 */
import { useQuery } from '@tanstack/react-query'
import { http } from '@/core/net/http'
import { Form } from '@/core/writes/Form'
import { readNow } from '@/core/writes/storedNow'
import type { FormOf } from '@/core/writes/useForm'
import { Checkbox } from '@/ui/fields/Toggles'
import { toast } from '@/ui/overlays/toast'
import { TitledCard } from '@/ui/TitledCard'
import { COMMISSION_SOURCES, type ReferralConfig } from '../referralRecords'
import { ActionButton } from '../shared/ActionButton'
import { isStored } from '../shared/isStored'
import { useAction } from '../shared/useAction'
import { useStoredForm } from '../shared/useStoredForm'
import { REFERRAL_STATS, referralQueries } from './queries'

/**
 * Builds a full set of switches by asking `isOn` for each name. Boolean turns a missing setting
 * into false, so an absent config gives all off, and stored and sent sets have the same names when
 * compared.
 */
const switchesWhere = (isOn: (name: keyof ReferralConfig) => unknown) =>
  Object.fromEntries(
    (['enabled', ...COMMISSION_SOURCES.map(({ setting }) => setting)] as const).map((name) => [
      name,
      Boolean(isOn(name)),
    ]),
  ) as unknown as ReferralConfig

const ALL_ON = switchesWhere(() => true)

/** The saved switches and the ticked ones. The page also shows the programme's state from them. */
export function useSwitches() {
  const read = useQuery(referralQueries.config)
  // Goes through `switchesWhere` like the form's starting values. Other fields in the config
  // therefore can't make an unchanged set look changed.
  const readStored = async () => {
    const { config } = await readNow(referralQueries.config)
    return switchesWhere((name) => config?.[name])
  }
  // What both actions have in common. It is spread first in each, so that a property written after
  // it, such as the `before` of `activate`, replaces the shared one.
  const saving = {
    on: 'referral-config',
    before: (): Promise<void> => form.refuseIfChanged(),
    send: (config: ReferralConfig) => http.post<unknown>('/api/referrals/config', config),
    refreshes: [referralQueries.config.queryKey, REFERRAL_STATS] as const,
    // Compares the sent switches with a new read of the config, not with the data last rendered.
    find: async (sent: ReferralConfig) => isStored(sent, await readStored()),
    success: 'Configuración de referidos actualizada',
    failure: 'Error al actualizar configuración de referidos',
  }
  const save = useAction({ ...saving, does: 'save' })
  const activate = useAction({
    ...saving,
    does: 'activate',
    before: async () => {
      // Must be awaited: a refusal is thrown from here and so skips the line that ticks
      // everything, leaving the admin's own ticks in place.
      await form.refuseIfChanged()
      // Only after the check, as a refusal has to show what a colleague has saved.
      form.set(ALL_ON)
    },
    onSuccess: () => toast.success('Referidos activados y niveles aplicados'),
  })
  const form = useStoredForm({
    stored: switchesWhere((name) => read.data?.config?.[name]),
    readStored,
    // Until they are read all switches are off, and saving that would end all commissions.
    isReady: read.data !== undefined,
    send: save.run,
  })
  // `isRead` also keeps the checkboxes and the activate button disabled before the first data.
  // That button sends `ALL_ON` directly, so the form's `isReady` isn't what holds it back.
  return { form, save, activate, isRead: read.data !== undefined }
}

type Switches = ReturnType<typeof useSwitches> & { form: FormOf<ReferralConfig> }

/** Whether referrers get a share of the commissions, and of which sources. */
export function SwitchesCard({ form, save, activate, isRead }: Switches) {
  // With `enabled` off the source boxes are disabled, but nothing here clears their ticks, so they
  // are there again when it is turned back on.
  return (
    <TitledCard
      title="Configuración global"
      note="Controla si el sistema de referidos está activo y en qué fuentes se aplica."
      unfold="Ver la configuración"
    >
      <Form
        form={form}
        label="Configuración global"
        // Activating sets all switches itself, so the form is closed meanwhile.
        isClosed={activate.isRunning}
        className="grid gap-4"
      >
        <Checkbox label="Sistema activo" disabled={!isRead} {...form.toggle('enabled')} />
        <div className="grid grid-cols-2 gap-x-4 border-l-2 border-line pl-4">
          {COMMISSION_SOURCES.map(({ setting, label }) => (
            <Checkbox
              key={setting}
              label={label}
              disabled={!isRead || !form.values.enabled}
              {...form.toggle(setting)}
            />
          ))}
        </div>
        <div className="flex flex-wrap justify-end gap-3">
          <ActionButton of={activate} input={ALL_ON} whom={null} look="quiet" disabled={!isRead}>
            Activar + aplicar valores
          </ActionButton>
          <ActionButton of={save} form={form} whom={null} busy="Guardando...">
            Guardar configuración
          </ActionButton>
        </div>
      </Form>
    </TitledCard>
  )
}
