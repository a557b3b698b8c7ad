/*
 * Shows the form for a new poker table and takes the player there once it exists. The form holds
 * the values and hands them to the checked write, whose answer is the table's code. On success the
 * dialog closes and the code becomes the path to open. While the outcome of a write is open, the
 * form isn't ready to send another.
 */
import { paths } from '@/core/links/paths'
import { http } from '@/core/net/http'
import type { DialogControl } from '@/core/screens/dialogPile'
import { useLeadOn } from '@/core/screens/useLeadOn'
import { useAuth } from '@/core/session/session'
import { byNewRow } from '@/core/writes/byNewRow'
import { Form } from '@/core/writes/Form'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import { OPEN_ROOMS } from '@/games/rooms/openRooms'
import { Button } from '@/ui/Button'
import { NumberField } from '@/ui/fields/NumberField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import { Switch } from '@/ui/fields/Toggles'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { STRUCTURES } from './labels'
import { NO_FILTERS, pokerQueries } from './queries'
import type { PokerTableRequest } from './records'

/**
 * The big blind is twice the small one, as the form sets it too: a small blind of 5 makes the big
 * one 10. The player can then change the big blind alone, but the next change of the small one
 * overwrites it.
 */
const INITIAL: PokerTableRequest = {
  name: '',
  betting_structure: 'no_limit',
  currency_type: 'coins',
  small_blind: 1,
  big_blind: 2,
  max_seats: 9,
  is_public: true,
}
const STRUCTURE_OPTIONS = STRUCTURES.map(({ value, inForm }) => ({ value, label: inForm }))
const CURRENCIES = [
  { value: 'coins', label: <span className="[:checked+&]:text-coin">💰 Monedas</span> },
  { value: 'fires', label: <span className="[:checked+&]:text-fire">🔥 Fuegos</span> },
] as const
/**
 * Text, because the choice compares text values; the form turns the pick back into a number.
 * `Felt` has a layout for each of these sizes: its own list for 2, 4 and 6, and all nine places
 * for 9.
 */
const SIZES = ['2', '4', '6', '9'].map((value) => ({ value, label: value }))

function useCreateTable(onCreated: () => void) {
  const leadOn = useLeadOn()
  const { user } = useAuth()
  return useCheckedWrite({
    name: 'poker-create',
    // Unwraps the code from the response, so that `onSuccess` gets plain text. `answerOf` below
    // returns the same kind of value.
    send: async (body: PokerTableRequest) =>
      (await http.post<{ table: { code: string } }>('/api/poker/tables', body)).table.code,
    ...byNewRow({
      // Reads the list without filters, since a filter could leave out the very table that was
      // just made.
      read: () => readNow(pokerQueries.tables(NO_FILTERS)),
      // Other players may open tables at the same moment, so a row counts only if this user is its
      // host.
      fits: ({ host_username }) => host_username === user?.username,
      answerOf: ([{ code }]) => code,
    }),
    refreshes: [OPEN_ROOMS],
    success: '¡Mesa creada!',
    failure: 'Error al crear mesa',
    // The dialog closes before the new page opens, so it isn't left lying over the table.
    onSuccess(code) {
      onCreated()
      leadOn(paths.pokerTable(code))
    },
  })
}

/** A closed form keeps what was typed. */
export function PokerCreateTableModal(control: DialogControl) {
  const creation = useCreateTable(control.onClose)
  const form = useForm({
    initial: INITIAL,
    // `send` passes the whole set of values as the request body, so the fields of `INITIAL` must
    // keep the names that the server expects.
    send: (body) => creation.run(body),
    isReady: !creation.open,
    dropsWork: true,
  })
  return (
    <Dialog {...control} title="Crear Mesa">
      <Form form={form}>
        <TextField
          label="Nombre de la mesa"
          placeholder="Mi mesa de poker"
          {...form.field('name')}
        />
        <SelectField
          label="Estructura de apuestas"
          options={STRUCTURE_OPTIONS}
          {...form.field('betting_structure')}
        />
        <SegmentedChoice label="Moneda" options={CURRENCIES} {...form.field('currency_type')} />
        <div className="grid gap-3 min-[24rem]:grid-cols-2">
          <NumberField
            label="Ciega Pequeña"
            min={1}
            value={form.values.small_blind}
            onChange={(small_blind) => form.set({ small_blind, big_blind: 2 * small_blind })}
          />
          <NumberField label="Ciega Grande" min={2} {...form.field('big_blind')} />
        </div>
        <SegmentedChoice
          label="Máximo de jugadores"
          options={SIZES}
          value={String(form.values.max_seats)}
          onChange={(size) => form.set({ max_seats: Number(size) })}
        />
        <Switch label="Mesa pública" {...form.toggle('is_public')} />
        <OpenOutcome of={creation}>{() => 'La creación de tu mesa.'}</OpenOutcome>
        <DialogActions>
          <Button {...form.submitButton}>Crear Mesa</Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
