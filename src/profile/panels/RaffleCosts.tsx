/*
 * Lets an administrator set what creating a raffle costs in each of its two modes. The stored
 * settings fill the form, the form passes its changes to the write, and the write completes them
 * with the values stored at that moment. The saved answer goes back into the query's cache, from
 * which the form takes its initial values.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query'
import { Settings } from 'lucide-react'
import { statusOf } from '@/core/net/failures'
import { noneYet } from '@/core/net/noneYet'
import { toNumber } from '@/core/numbers'
import { Form } from '@/core/writes/Form'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { storedNow } from '@/core/writes/storedNow'
import { isSame, useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { raffleQueries } from '@/raffles/queries'
import { raffleApi } from '@/raffles/raffleApi'
import type { RaffleSettings } from '@/raffles/records'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { MoneyField } from '@/ui/fields/MoneyField'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { ProfileSection } from '../page/ProfileSection'

/**
 * Shown while no settings are at hand, and offered as the starting point when none have been
 * stored.
 */
const USUAL = { prizeModeCostFires: 500, companyModeCostFires: 500 }

/**
 * Both the form and the comparison after saving work on these texts, so stored and typed amounts
 * meet in one shape. The default applies to undefined only.
 */
const valuesOf = (costs: RaffleSettings = USUAL) => ({
  prize: String(toNumber(costs.prizeModeCostFires)),
  company: String(toNumber(costs.companyModeCostFires)),
})
type CostValues = ReturnType<typeof valuesOf>

/** What the platform charges for creating a raffle. */
export function RaffleCosts() {
  const queryClient = useQueryClient()
  const { queryKey } = raffleQueries.settings
  const settings = useQuery(raffleQueries.settings)
  // A 404 counts as "nothing stored yet", not as a failure: the form becomes ready with the usual
  // costs and no error is shown. After other errors it isn't ready until data arrives.
  const isUnset = statusOf(settings.error) === 404

  const save = useWrite({
    // Both prices are saved together: the unchanged one is read again first.
    send: async (changes: Partial<CostValues>) => {
      // The changes are spread last and win over the stored values: with 500 and 800 stored, a
      // change of prize to "600" sends 600 and 800. A price that someone else has changed
      // meanwhile is thereby kept.
      const today = valuesOf(await storedNow(raffleQueries.settings).catch(noneYet))
      const { prize, company } = { ...today, ...changes }
      const sent = { prizeModeCostFires: toNumber(prize), companyModeCostFires: toNumber(company) }
      // After a lost answer the settings are read again. If they equal what was sent, they are
      // returned as the saved ones; otherwise the result is false and the save isn't taken as
      // done.
      return orFoundInPlace(raffleApi.updateRaffleSettings(sent), async () => {
        const now = await storedNow(raffleQueries.settings)
        return isSame(valuesOf(now), valuesOf(sent)) && now
      })
    },
    refreshes: [queryKey],
    success: 'Configuración de rifas actualizada',
    failure: 'Error al actualizar configuración de rifas',
    // Puts the new costs on screen at once, without waiting for the refresh.
    onSuccess: (saved) => queryClient.setQueryData(queryKey, saved),
  })
  const form = useForm({
    initial: valuesOf(settings.data),
    isReady: settings.data !== undefined || isUnset,
    // Only the changes are passed on; send fills in the other price itself.
    send: (_, changes) => save.run(changes),
  })

  return (
    <ProfileSection icon={<Settings />} title="Configuración de Rifas">
      {hasFailed(settings) && !isUnset && (
        <ReadFailure read={settings} failure="Error al cargar configuración de rifas" />
      )}
      <Card>
        <Form form={form} className="grid grid-cols-1 gap-4 sm:grid-cols-2">
          <MoneyField label="Costo creación modo Premio (🔥)" sign="🔥" {...form.field('prize')} />
          <MoneyField
            label="Costo creación modo Empresa (🔥)"
            sign="🔥"
            {...form.field('company')}
          />
          <Button {...form.submitButton} className="sm:col-start-2">
            {form.isSending ? 'Guardando...' : 'Guardar Configuración'}
          </Button>
        </Form>
      </Card>
    </ProfileSection>
  )
}
