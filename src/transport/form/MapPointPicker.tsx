import { useEffect, useEffectEvent, useState } from 'react'
import type { DialogControl } from '@/core/screens/dialogPile'
import { Form } from '@/core/writes/Form'
import { useForm } from '@/core/writes/useForm'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { isWebLink, saysWhere } from '../mapLinks'
import { MapView } from '../MapView'
import { pointInText, pointText } from '../points'
import type { LatLng } from '../records'
import { ENDS } from './ends'
import { placeBehind } from './placeLookups'
import type { PlaceState } from './usePlace'

const NO_POINT =
  'Pega un link de Google Maps (incluye @lat,lng) o escribe "lat,lng". Si es un link corto, espera a que se resuelva.'

/** Sets an end of the ride by a pin, a link or its coordinates. */
export function MapPointPicker({
  place,
  origin,
  near,
  ...control
}: DialogControl & {
  place: PlaceState
  /** Shown while the destination is chosen, so that the map opens in the right town. */
  origin: LatLng | null
  near?: LatLng
}) {
  const [atFirst] = useState({
    text: place.isPending ? '' : place.text.trim(),
    pin: place.point,
    // Taken once: a later change moves the map under a finger.
    near,
  })
  /** The link that "Aplicar" waits for. An edit or a closing cancels that. */
  const [link, setLink] = useState<string | null>(null)

  const form = useForm({
    /** Null until a pin was set here. */
    initial: { text: atFirst.text, pin: null as LatLng | null },
    dropsWork: true,
    send: () => {
      if (!pin && isWebLink(text)) setLink(text)
      else apply(pin)
      return false
    },
  })
  const { text } = form.values
  // The former place still counts while its name stands in the text.
  const isStillMeant =
    text === atFirst.text ||
    (atFirst.text !== '' && !saysWhere(text) && text.includes(atFirst.text))
  const pin = form.values.pin ?? (isStillMeant ? atFirst.pin : null)

  function apply(point: LatLng | null) {
    if (!point) return form.refuse('text', NO_POINT)
    place.choose(text, point)
    control.onClose()
  }

  const applyFound = useEffectEvent((point: LatLng | null) => {
    setLink(null)
    apply(point)
  })
  useEffect(() => {
    if (!link || !control.isOpen) return
    let isWanted = true
    void placeBehind(link).then((found) => isWanted && applyFound(found?.point ?? null))
    return () => void (isWanted = false)
  }, [link, control.isOpen])

  const edit = (next: typeof form.values) => {
    setLink(null)
    form.set(next)
  }
  const type = (typed: string) =>
    edit({ text: typed, pin: pointInText(typed) ?? (saysWhere(typed) ? null : form.values.pin) })

  return (
    <Dialog {...control} width="wide" title={`Seleccionar ${ENDS[place.end].name}`}>
      <Form form={form} className="grid grid-cols-1 gap-3">
        <p className="text-note text-soft">
          Toca una vez el mapa para colocar el pin. También puedes pegar un link de Google Maps (o
          escribir "lat,lng").
        </p>
        <MapView
          pickEnabled
          view="destination"
          className="h-[45dvh]"
          fromCoords={origin}
          pickedCoords={pin}
          near={atFirst.near}
          onPick={(point) => edit({ text: pointText(point), pin: point })}
        />
        <TextField
          isLabelHidden
          label="Link o coordenadas"
          placeholder='Pega link de Google Maps o "lat,lng"'
          hint={link && 'Resolviendo link corto...'}
          {...form.field('text')}
          onChange={type}
        />
        <DialogActions>
          <Button look="quiet" onClick={control.onClose}>
            Cancelar
          </Button>
          <Button {...form.submitButton} isBusy={link !== null}>
            Aplicar
          </Button>
        </DialogActions>
      </Form>
    </Dialog>
  )
}
