import { LocateFixed } from 'lucide-react'
import { useState, useTransition } from 'react'
import { getBackendErrorMessage } from '@/core/net/failures'
import { readPosition } from '@/core/places/devicePosition'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { DialogActions } from '@/ui/overlays/Dialog'
import { normalizeMapLink } from '../mapLinks'
import { MapView } from '../MapView'
import { formatPoint, pointText, validPoint } from '../points'
import type { LatLng, SavedLocation } from '../records'
import { SAVED, saveLocation } from './savedLocations'

const NO_POSITION = {
  unsupported: 'Este dispositivo no soporta geolocalización.',
  denied:
    'Permiso de ubicación denegado. Actívalo en Ajustes > Apps > TarvoQOR > Permisos > Ubicación.',
  unavailable: 'Ubicación no disponible.',
  timeout: 'Tiempo de espera agotado al obtener ubicación.',
  otherwise: 'No se pudo obtener ubicación.',
}

export function SavedLocationEditor({
  saved,
  onDone,
}: {
  /** Without it, a new place. */
  saved?: SavedLocation
  onDone: () => void
}) {
  const saving = useWrite({
    send: saveLocation,
    refreshes: [SAVED],
    failure: 'No se pudo guardar',
    onSuccess: onDone,
  })
  const { label: savedLabel = '', coords } = saved?.location ?? {}
  const wasUnlabelled = coords && savedLabel === pointText(coords)
  const form = useForm({
    initial: {
      name: saved?.name ?? '',
      label: wasUnlabelled ? '' : savedLabel,
      /** The link or the coordinates that stand for a missing label, until the point moves. */
      standIn: '',
      point: validPoint(coords),
    },
    send: ({ name, label, standIn, point }) =>
      point && saving.run({ id: saved?.id, name, label: label || standIn, point }),
  })
  const { name, label, standIn, point } = form.values
  const isValid = name.trim() !== '' && point !== null

  const [locateError, setLocateError] = useState<string>()
  const [isLocating, startLocating] = useTransition()
  const locate = () => {
    setLocateError(undefined)
    startLocating(async () => {
      const found = await readPosition({ maximumAge: 0, timeout: 12_000 }, NO_POSITION)
      setLocateError(found.failure)
      if (found.point) form.set({ point: found.point, label: '', standIn: pointText(found.point) })
    })
  }

  return (
    <Form form={form} className="grid grid-cols-1 gap-4">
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
        onChange={(text) => form.set({ label: text, standIn: '' })}
      />
      <MapLinkField onFound={(found, link) => form.set({ point: found, standIn: link })} />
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
          onPick={(picked) => {
            form.set({ point: picked, standIn: '' })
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
        <Button look="quiet" onClick={onDone}>
          Cancelar
        </Button>
        <Button {...form.submitButton} disabled={!isValid}>
          {form.isSending ? 'Guardando...' : 'Guardar'}
        </Button>
      </DialogActions>
    </Form>
  )
}

/** Finds the point of a link, which itself is never saved. */
function MapLinkField({ onFound }: { onFound: (point: LatLng, link: string) => void }) {
  const [typed, setTyped] = useState('')
  const [message, setMessage] = useState('')
  const normalizing = useWrite({
    send: normalizeMapLink,
    refreshes: { nothingBecause: 'a link is only read' },
    failure: null,
    onSuccess: ({ coords, link }) => {
      if (coords) onFound(coords, link)
      setMessage(
        coords
          ? 'Enlace OK. Ubicación detectada.'
          : 'Enlace OK, pero no se pudieron extraer coordenadas. Selecciona en el mapa.',
      )
    },
    onFailure: (error) =>
      setMessage(getBackendErrorMessage(error, 'No se pudo normalizar el enlace')),
  })
  const normalize = () => {
    setMessage(typed.trim() ? 'Normalizando enlace...' : 'Pega un enlace de Google Maps.')
    if (typed.trim()) void normalizing.run(typed)
  }
  return (
    <div className="grid grid-cols-[1fr_auto] items-end gap-x-2 gap-y-1.5">
      <TextField
        label="Link de Google Maps (opcional)"
        placeholder="Pega aquí un link (incluye enlaces acortados)"
        inputMode="url"
        value={typed}
        onChange={setTyped}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return
          // Not "Guardar": that would keep the point from before the link.
          event.preventDefault()
          normalize()
        }}
      />
      <Button look="quiet" disabled={normalizing.isRunning} onClick={normalize}>
        Normalizar
      </Button>
      <p role="status" className="col-span-full text-note text-soft empty:hidden">
        {message}
      </p>
    </div>
  )
}
