/*
 * Lets the owner choose which customer tiers see a product. The form holds one mode and a list of
 * tier ids, and the cards, chips and checkbox only show and change it. The tiers are queried in a
 * child that is mounted for modes other than 'all', so a product visible to everyone causes no
 * request from here. On saving, payloadOf gives each chosen id the shared mode.
 */
import { useQuery } from '@tanstack/react-query'
import { sameId, type WireId } from '@/core/wire'
import { customerQueries } from '@/store/people/customers'
import { Chip } from '@/ui/Chip'
import { ChoiceCard } from '@/ui/fields/ChoiceCard'
import { Checkbox } from '@/ui/fields/Toggles'
import { Loaded } from '@/ui/lists/Loaded'
import { Spinner } from '@/ui/Spinner'
import { FieldFrame } from './parts'
import type { ProductFormState } from './productDraft'

const MODES = [
  { mode: 'all', label: 'Visible para todos', note: 'Cualquier cliente puede verlo' },
  { mode: 'include', label: 'Visible solo para...', note: 'Solo los tiers seleccionados' },
  { mode: 'exclude', label: 'Ocultar para...', note: 'Todos excepto los tiers seleccionados' },
] as const

interface Props {
  form: ProductFormState
  storeId: WireId
}

/**
 * Changing the mode leaves tierIds alone, so the same chips are chosen after a detour through
 * 'all'. For 'all', payloadOf sends no assignments, whatever ids remain.
 */
export function TierVisibility({ form, storeId }: Props) {
  const { visibility } = form.values
  return (
    <FieldFrame
      title={
        <>
          👁️ Visibilidad por cliente{' '}
          <span className="font-normal text-faint">(como estados de WhatsApp)</span>
        </>
      }
    >
      <div className="grid gap-2 lg:grid-cols-3">
        {MODES.map(({ mode, label, note }) => (
          <ChoiceCard
            key={mode}
            {...{ label, note }}
            isChosen={mode === visibility}
            onClick={() => form.set({ visibility: mode })}
          />
        ))}
      </div>
      {visibility !== 'all' && <Tiers {...{ form, storeId }} />}
      <Checkbox
        label="Aplicar también en POS / Punto de venta"
        {...form.toggle('tier_visibility_affects_pos')}
      />
    </FieldFrame>
  )
}

function Tiers({ form, storeId }: Props) {
  const { visibility, tierIds } = form.values
  const isChosen = (id: WireId) => tierIds.some((one) => sameId(one, id))
  // Gives the form a new array and leaves the old one unchanged. With a and b chosen, a click on b
  // leaves a, and a click on c gives a, b, c. Removal uses the same comparison as isChosen, so a
  // chip shown as chosen can be switched off.
  const toggle = (id: WireId) =>
    form.set({
      tierIds: isChosen(id) ? tierIds.filter((one) => !sameId(one, id)) : [...tierIds, id],
    })
  return (
    <>
      <p className="pt-1 text-note text-soft">
        Selecciona los tiers que {visibility === 'include' ? 'PUEDEN' : 'NO pueden'} ver este
        producto:
      </p>
      <Loaded
        read={useQuery({ ...customerQueries.tiers(storeId), staleTime: 60_000 })}
        failure="No se pudieron cargar los tiers"
        skeleton={<Spinner label="Cargando tiers" />}
      >
        {(tiers) => (
          <div className="flex flex-wrap gap-2">
            {tiers.map(({ id, name }) => (
              <Chip key={id} isChosen={isChosen(id)} onClick={() => toggle(id)}>
                {name}
              </Chip>
            ))}
            {tiers.length === 0 && (
              <p className="text-note text-faint">No hay tiers configurados en esta tienda</p>
            )}
            {/* The chosen tiers may have been deleted since. */}
            {!tiers.some(({ id }) => isChosen(id)) && (
              <p className="basis-full text-note text-bad">Selecciona al menos un tier</p>
            )}
          </div>
        )}
      </Loaded>
    </>
  )
}
