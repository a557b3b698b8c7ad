/*
 * A form that creates or corrects a saved place, whose point comes from a pasted link, the
 * device's position or a tap on the map. Links and positions are answered late, so both write
 * through `form.amend` and give way to what was entered meanwhile. Submitting first follows a link
 * that is still in its field and then saves the point. After a successful save, a correction is
 * reported through `onCorrect` before `onDone` is called.
 */
import { LocateFixed } from 'lucide-react'
import { useState, useTransition } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { readPosition } from '@/core/places/devicePosition'
import { useAuth } from '@/core/session/session'
import { Form } from '@/core/writes/Form'
import { orFoundAsNew } from '@/core/writes/orFoundAsNew'
import { orSentAgain } from '@/core/writes/orFoundInPlace'
import { UnsavedNote } from '@/core/writes/UnsavedNote'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { DialogActions } from '@/ui/overlays/Dialog'
import { normalizeMapLink, saysWhere } from '../mapLinks'
import { MapView } from '../MapView'
import { formatPoint, pointText, validPoint } from '../points'
import type { LatLng, SavedLocation } from '../records'
import {
  type KnownPlace,
  placeOf,
  SAVED,
  type SavedEntry,
  savedLocationsQuery,
  saveLocation,
} from './savedLocations'

const NO_PLACE = 'Enlace OK, pero no se pudieron extraer coordenadas. Selecciona en el mapa.'
const NO_POSITION = {
  unsupported: 'Este dispositivo no soporta geolocalización.',
  denied:
    'Permiso de ubicación denegado. Actívalo en Ajustes > Apps > TarvoQOR > Permisos > Ubicación.',
  unavailable: 'Ubicación no disponible.',
  timeout: 'Tiempo de espera agotado al obtener ubicación.',
  otherwise: 'No se pudo obtener ubicación.',
}

/** A link or a point that stands in for a missing label is kept apart: it goes when the point moves. */
const labelled = (text: string) =>
  saysWhere(text) ? { label: '', standIn: text } : { label: text, standIn: '' }

export function SavedLocationEditor({
  saved,
  onCorrect,
  onDone,
}: {
  /** Absent for a new place. */
  saved?: SavedLocation
  onCorrect: (before: KnownPlace, now: KnownPlace) => void
  onDone: () => void
}) {
  const userId = useAuth().user?.id
  const saving = useWrite({
    send: (entry: SavedEntry) => {
      // The two helpers need different things. `orSentAgain` gets the function itself, so it can
      // start the save again, while `orFoundAsNew` gets a save already under way, with the trimmed
      // name and the list in which to look for it.
      const save = () => saveLocation(entry)
      return entry.id === undefined
        ? orFoundAsNew(save(), entry.name.trim(), savedLocationsQuery(userId))
        : orSentAgain(save)
    },
    refreshes: [SAVED],
    failure: 'No se pudo guardar',
    onSuccess: (_, entry) => {
      // A new place has no earlier point that could still be in use, so only a correction is
      // reported: the location as it was, and the one just sent.
      if (saved) onCorrect(saved.location, placeOf(entry))
      onDone()
    },
  })
  const form = useKeptForm({
    // Kept while typed: the link is copied in a map's application, and a phone may drop the page then.
    keptAs: `saved-place:${saved?.id ?? 'new'}`,
    lastsMs: AN_HOUR_MS,
    initial: {
      name: saved?.name ?? '',
      ...labelled(saved?.location.label ?? ''),
      point: validPoint(saved?.location.coords),
      /** A pasted link that wasn't followed yet. It is never saved itself. */
      link: '',
    },
    send: async ({ name, label, link, ...before }) => {
      // `before` holds the remaining values, `point` and `standIn`. A link still in the field wins
      // over them, even over a point that was set earlier.
      const place = link.trim() ? await follow(link) : before
      // `follow` has shown its own error when it returns null, so nothing more is reported here
      // and nothing is saved.
      if (!place?.point) return false
      return saving.run({ id: saved?.id, name, label: label || place.standIn, point: place.point })
    },
  })
  const { name, label, standIn, point, link } = form.values
  // A link suffices in place of a point, because sending follows it first.
  const isComplete = name.trim() !== '' && (point !== null || link.trim() !== '')

  const [followed, setFollowed] = useState<LatLng>()
  /** Moves the point to where a link leads, or shows why it can't. */
  async function follow(typed: string) {
    try {
      const found = await normalizeMapLink(typed)
      // Thrown so that an answer without coordinates ends like a failed request, as an error at
      // the link field.
      if (!found.coords) throw new Error(NO_PLACE)
      const place = { point: found.coords, standIn: found.link }
      // The hint under the link field compares the form's point with this one, so it disappears
      // once another point is set.
      setFollowed(found.coords)
      // If the point was set in another way meanwhile, that one stays.
      form.amend((edits) => (edits.link === typed ? { ...edits, ...place, link: '' } : edits))
      // `send` needs the place at once: the values it was called with predate the change made
      // here.
      return place
    } catch (error) {
      form.refuse('link', getBackendErrorMessage(error, 'No se pudo normalizar el enlace'))
      return null
    }
  }
  const [isFollowing, startFollowing] = useTransition()
  const normalize = () => {
    if (!link.trim()) return form.refuse('link', 'Pega un enlace de Google Maps.')
    // The transition lasts until the link is answered; meanwhile `isFollowing` disables the button
    // and changes the hint.
    startFollowing(async () => {
      await follow(link)
    })
  }

  const [locateError, setLocateError] = useState<string>()
  const [near, setNear] = useState<LatLng>()
  const [isLocating, startLocating] = useTransition()
  const locate = () => {
    setLocateError(undefined)
    // Set again to remove its old error.
    form.set({ link })
    startLocating(async () => {
      const found = await readPosition(
        { maximumAge: 0, timeout: 12_000, answersWithin: 20_000 },
        NO_POSITION,
      )
      setLocateError(found.failure)
      // Without a point, `found.about` only tells the map where to open. The pin and the form stay
      // as they are.
      if (!found.point) return setNear(found.about)
      const here = { point: found.point, link: '' }
      const unnamed = { label: '', standIn: pointText(found.point) }
      form.amend((edits) => {
        // Finding the device takes seconds: what was entered meanwhile stays.
        const isNew = (field: 'point' | 'link' | 'label') =>
          field in edits && edits[field] !== form.values[field]
        // `form.values` is the snapshot from the render in which locating began, so a field that
        // differs from it was changed since. The link set again above equals the snapshot and
        // doesn't count. A new point or link discards the position that was found.
        if (isNew('point') || isNew('link')) return edits
        // A label typed meanwhile doesn't stop the move: with `Portón azul` entered, the pin still
        // goes to the device and the label stays. Otherwise the old label is cleared and the
        // coordinates stand in for it.
        return { ...edits, ...here, ...(!isNew('label') && unnamed) }
      })
    })
  }

  return (
    <Form form={form} className="grid grid-cols-1 gap-4">
      {saved && form.isRestored && <UnsavedNote />}
      <TextField
        label="Nombre"
        placeholder="Ej: Casa, Trabajo, Abuela..."
        maxLength={80}
        {...form.field('name')}
      />
      <TextField
        label="Etiqueta (opcional)"
        placeholder="Referencia / dirección corta"
        value={label || standIn}
        onChange={(text) => form.set(labelled(text))}
      />
      <TextField
        label="Link de Google Maps (opcional)"
        placeholder="Pega aquí un link (incluye enlaces acortados)"
        inputMode="url"
        labelEnd={
          <Button
            look="plain"
            size="small"
            className="-mr-4"
            disabled={isFollowing}
            onClick={normalize}
          >
            Normalizar
          </Button>
        }
        hint={
          isFollowing
            ? 'Normalizando enlace...'
            : !link && point && point === followed && 'Enlace OK. Ubicación detectada.'
        }
        {...form.field('link')}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // Enter follows the link in place of saving, so that one sees first where it leads.
          event.preventDefault()
          normalize()
        }}
      />
      <div className="grid gap-2">
        <div className="flex items-center justify-between gap-3">
          <p className="text-note text-soft">Toca el mapa para colocar el pin.</p>
          <Button
            look="quiet"
            size="small"
            className="shrink-0"
            icon={<LocateFixed />}
            isBusy={isLocating}
            onClick={locate}
          >
            {isLocating ? 'Ubicando...' : 'Ubicación actual'}
          </Button>
        </div>
        {locateError && (
          <p role="alert" className="text-note text-bad">
            {locateError}
          </p>
        )}
        <MapView
          pickEnabled
          view="destination"
          className="h-56"
          pickedCoords={point}
          near={near}
          onPick={(picked) => {
            // The link has to be cleared too, since submitting would follow it and replace the
            // tapped point. A typed label is kept.
            form.set({ point: picked, standIn: '', link: '' })
            setLocateError(undefined)
          }}
        />
        <p className="min-h-lh text-note text-soft">
          {point
            ? `Coordenadas: ${formatPoint(point, 6)}`
            : 'Completa el nombre y selecciona una ubicación válida en el mapa.'}
        </p>
      </div>
      <DialogActions>
        <Button look="quiet" onClick={() => form.leave(onDone)}>
          Cancelar
        </Button>
        <Button {...form.submitButton} disabled={!isComplete}>
          {form.isSending ? 'Guardando...' : 'Guardar'}
        </Button>
      </DialogActions>
    </Form>
  )
}
