/*
 * Lets the buyer type, paste, clear or pick an address and hands the result to the `delivery`
 * object it was given. One piece of state, the text in the field, feeds everything else: the
 * quote, the map link notice, the button's label and the place that is confirmed. Until the buyer
 * confirms or asks for GPS, nothing is written to `delivery`, so cancelling leaves the order's
 * place as it was. The quote shown here belongs to the text being edited, not to the place already
 * chosen.
 */
import { ClipboardPaste, Eraser, History, LocateFixed, MapPin } from 'lucide-react'
import { useState } from 'react'
import { formatUsd } from '@/core/format'
import { like } from '@/core/kept'
import { readClipboard } from '@/core/links/clipboard'
import { AN_HOUR_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import type { Store } from '@/store/records'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextArea } from '@/ui/fields/TextField'
import { List, ListRow } from '@/ui/lists/List'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { hasMapLink, readRecentPlaces, saveRecentPlace } from './deliveryPlace'
import { QuoteStatus } from './QuoteStatus'
import type { Delivery } from './useDelivery'
import { useDeliveryQuote } from './useDeliveryQuote'

interface DeliveryLocationModalProps {
  isOpen: boolean
  onClose: () => void
  store: Store
  /**
   * Goes into the quote together with the store and the typed address.
   */
  subtotal: number
  /**
   * Owned by the caller, so it outlives the form, which is gone once the dialog closes.
   */
  delivery: Delivery
}

/** Asks where the order goes, and says what that costs before it is accepted. */
export const DeliveryLocationModal = ({
  isOpen,
  onClose,
  ...props
}: DeliveryLocationModalProps) => (
  <Dialog isOpen={isOpen} title="Ubicación de Delivery" onClose={onClose}>
    <LocationForm onClose={onClose} {...props} />
  </Dialog>
)

/**
 * `as const` keeps each value a literal, so the type of the `tag` state follows from this list.
 */
const TAGS = [
  { value: 'home', label: 'Hogar' },
  { value: 'work', label: 'Trabajo' },
  { value: 'fav', label: 'Favorito' },
] as const

/** Mounted anew each time the dialog opens, so that it starts from the current place. */
function LocationForm({
  onClose,
  store,
  subtotal,
  delivery,
}: Omit<DeliveryLocationModalProps, 'isOpen'>) {
  // Kept while typed: the link is copied in a map's application, and a phone may drop the page then.
  const workName = `delivery-place:${store.id}`
  // The store's id is part of the name, so an address typed for one store doesn't turn up in
  // another's form.
  const left = useWorkFromBefore(workName, like({ text: '' }), AN_HOUR_MS)
  // `??` lets text that was kept as empty win over the suggestion: a field that the buyer cleared
  // stays cleared.
  const [text, setText] = useState(left?.text ?? delivery.suggestion)
  // An untouched suggestion is passed as null, since it is no work of the buyer's to bring back.
  useKeptWork(workName, text === delivery.suggestion ? null : { text })
  const [tag, setTag] = useState<(typeof TAGS)[number]['value'] | null>(null)
  const quoted = useDeliveryQuote({ store, subtotal, address: text, pause: 700 })
  // Spaces alone trim to an empty string, which disables the confirm button.
  const place = text.trim()
  // True while the field still holds a suggestion that the order hasn't taken on. With "Calle 5"
  // suggested and no place chosen it is true; once "Calle 5" is the order's place it is false, and
  // GPS gets the words too.
  const isOnlyOffered = text === delivery.suggestion && text !== delivery.place.words
  // `||` also passes over an empty address, so the label can stand in for it.
  const origin = store.location?.address || store.location?.label

  const paste = async () => {
    const pasted = await readClipboard()
    // Only null counts as a failure, and it leaves the typed text alone. Otherwise the clipboard
    // replaces the whole text instead of being added to it.
    if (pasted === null) toast.error('Error al pegar')
    else {
      setText(pasted)
      toast.success('Pegado exitoso')
    }
  }
  const confirm = () => {
    saveRecentPlace(place)
    // A quote on hand is accepted along with its place. Without one, only the words are handed
    // over, so a place can be set even when its price isn't known.
    if (quoted.quote) delivery.accept(place, quoted.quote)
    else delivery.change(place)
    onClose()
  }
  const confirmLabel = () => {
    // Tested before the fee, so that no amount stands on the button while a new one is being asked
    // for. A fee of 0 still shows as an amount, because only null means that there is none.
    if (quoted.state === 'asking') return 'COTIZANDO...'
    return quoted.fee === null ? 'CONFIGURAR' : `AGREGAR (${formatUsd(quoted.fee)} DELIVERY)`
  }

  return (
    <>
      <div className="grid gap-4 pb-4">
        <p className="text-soft">¿A dónde llevamos tu pedido hoy?</p>
        {origin && (
          <p className="text-note text-soft">
            <span className="block text-faint">Origen (Tienda)</span>
            {origin}
          </p>
        )}
        <div className="grid gap-2">
          <TextArea
            isLabelHidden
            label="Dirección de entrega"
            placeholder="Calle, número de casa, punto de referencia..."
            value={text}
            onChange={setText}
          />
          <div className="flex flex-wrap gap-2">
            <Button look="quiet" size="small" icon={<ClipboardPaste />} onClick={paste}>
              Pegar
            </Button>
            <Button look="quiet" size="small" icon={<Eraser />} onClick={() => setText('')}>
              Limpiar
            </Button>
          </div>
        </div>
        {hasMapLink(text) && (
          <Notice title="¡Link de Maps detectado!">
            Usaremos las coordenadas para mayor precisión.
          </Notice>
        )}
        <QuoteStatus {...quoted} />
        <Button
          look="quiet"
          icon={<LocateFixed />}
          onClick={() => {
            // The form can close first because locating runs on the caller's `delivery`, not on
            // state in here.
            onClose()
            // An address that is only suggested isn't added: the device may be far away from it.
            delivery.locate(isOnlyOffered ? '' : text)
          }}
        >
          Detección automática por GPS
        </Button>
        <SegmentedChoice
          isLabelHidden
          label="Tipo de lugar"
          options={TAGS}
          value={tag}
          onChange={setTag}
        />
        <RecentPlaces onChoose={setText} />
      </div>
      <DialogActions>
        <Button look="quiet" onClick={onClose}>
          Cancelar
        </Button>
        <Button disabled={!place} onClick={confirm}>
          {confirmLabel()}
        </Button>
      </DialogActions>
    </>
  )
}

function RecentPlaces({ onChoose }: { onChoose: (place: string) => void }) {
  // The function itself is passed, so React calls it for the first render only and the list stays
  // put while the form is open.
  const [places] = useState(readRecentPlaces)
  if (places.length === 0) return null
  return (
    <section className="grid gap-2">
      <h3 className="flex items-center gap-2 text-section">
        <History className="size-4" />
        Vistas Recientes
      </h3>
      <List>
        {places.slice(0, 3).map((place) => (
          <ListRow key={place} icon={<MapPin />} title={place} onPress={() => onChoose(place)} />
        ))}
      </List>
    </section>
  )
}
