/*
 * Edits the delivery of one sale: an address or link is typed, quoted, checked against the store's
 * wallet and handed to onSave. Typed text, the last quote and the polled wallet are separate
 * states, and what may be done is derived from them on each render. A quote counts only while the
 * trimmed address and link equal those it was asked for. Saving uses such a quote directly;
 * without one it asks first and saves only if the wallet covers the fresh fare. Removing the
 * delivery hands null to onSave.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { displayText, formatCount } from '@/core/format'
import { like } from '@/core/kept'
import { getBackendErrorMessage } from '@/core/net/failures'
import { pollEvery } from '@/core/net/polling'
import { toNumber } from '@/core/numbers'
import type { DialogControl } from '@/core/screens/dialogPile'
import { UnsavedNote } from '@/core/writes/UnsavedNote'
import { isSame } from '@/core/writes/useForm'
import { A_VISIT_MS, useKeptWork, useWorkFromBefore } from '@/core/writes/useKeptWork'
import { useWrite } from '@/core/writes/useWrite'
import type { Store } from '@/store/records'
import type { TransportQuote } from '@/transport/records'
import { Notice } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { selectText } from '@/ui/fields/selectText'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { Dialog, DialogActions } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { tillQueries } from '../queries'
import type { PosDeliverySetting } from '../sale/sale'
import { coverOf, FIRES_FOR_DELIVERY, WALLET_POLL_MS } from './fare'
import { quoteDelivery } from './quoteDelivery'
import { QuoteDetails } from './QuoteDetails'

interface PosDeliveryModalProps extends DialogControl {
  store: Store
  saleKey: string
  subtotalUsdt: number
  saved: PosDeliverySetting | null
  /** The sale corrects a delivery: the store pays only one fare for both. */
  isPaidBefore: boolean
  /** The only way in which a sale gets, changes or loses its delivery. */
  onSave: (delivery: PosDeliverySetting | null) => void
}

/** Opens in a new tab, so that the sale and its delivery stay open here. */
const BuyFires = ({ children }: { children: string }) => (
  <a
    href="/profile?tab=fires&open=buy"
    target="_blank"
    className={buttonClass({ look: 'quiet', size: 'small' })}
  >
    {children}
  </a>
)

export function PosDeliveryModal({
  store,
  saleKey,
  subtotalUsdt,
  saved,
  isPaidBefore,
  onSave,
  ...control
}: PosDeliveryModalProps) {
  const origin = displayText(store.location?.address)
  const ownAddress = origin || store.location?.label || store.address || ''
  // The baseline that tells whether something was changed. A delivery saved with only a link has
  // the address '', and ?? keeps that instead of filling in the store's address.
  const untouched = { address: saved?.address ?? ownAddress, link: saved?.link ?? '' }
  // Kept while typed: the link is often copied from a chat, and a cheap phone drops the page then.
  const workName = `delivery:${saleKey}`
  const before = useWorkFromBefore(workName, like(untouched), A_VISIT_MS)
  // The starting value is read only on mount, so a later change of saved moves the baseline but
  // leaves the typed text alone.
  const [typed, setTyped] = useState(before ?? untouched)
  const isChanged = !isSame(typed, untouched)
  // Text equal to the baseline, or a closed dialog, leaves nothing to keep.
  useKeptWork(workName, control.isOpen && isChanged ? typed : null)
  // Stored with its place, so editing the address hides the quote and typing the old one again
  // brings it back without a new request.
  const [quoted, setQuoted] = useState<{ address: string; link: string; quote: TransportQuote }>()
  // Read and polled only while the dialog is open. Until it arrives it is undefined, and coverOf
  // then falls back to the balance in the quote, if there is one.
  const wallet = useQuery({
    ...tillQueries.wallet(store.id),
    staleTime: 0,
    enabled: control.isOpen,
    refetchInterval: pollEvery(WALLET_POLL_MS),
  }).data

  // The store's own address is only there to be overwritten: no delivery goes from the shop to the shop.
  const isOwnAddress = ownAddress !== '' && typed.address.trim() === ownAddress.trim()
  // With the store's own address and no link both parts are empty, so there is no place to quote
  // or save.
  const [address, link] = [isOwnAddress ? '' : typed.address.trim(), typed.link.trim()]
  // A quote is valid only for the place that it was asked for.
  const quote = quoted?.address === address && quoted.link === link ? quoted.quote : undefined
  // Takes the fare as an argument because a fresh quote must be judged before it is in state. With
  // 7000 Fires in the wallet, 6800 owed and a fare of 500, 300 are missing and saving is blocked.
  // If the sale corrects a delivery, the debt counts as 0 and the same fare is covered.
  const coverFor = (fare: TransportQuote | undefined) =>
    coverOf(wallet?.fires, fare, isPaidBefore ? 0 : wallet?.owedToDrivers)
  // Without a quote no fare is known and nothing is missing, so only the minimum balance decides
  // whether the save button can be used.
  const cover = coverFor(quote)
  const save = ({ fare_usdt }: TransportQuote) =>
    onSave({ address, link, fee: toNumber(fare_usdt) })

  // Both fields are read-only while this runs, so the address and link stored on success are the
  // ones that were sent.
  const quoting = useWrite({
    // An answer without a quote becomes a failure; otherwise undefined would be stored and saved
    // as if it were a fare.
    send: async (_: { thenSaves: boolean }) => {
      const answer = await quoteDelivery(store.id, subtotalUsdt, { address, link })
      return answer ?? Promise.reject(new Error('No se pudo cotizar el delivery'))
    },
    refreshes: [tillQueries.wallet(store.id).queryKey],
    failure: null,
    // The quote is stored even when it can't be saved, so that the details show how many Fires are
    // missing. The check uses fresh, because quote in this closure is still the value from before
    // the request.
    onSuccess: (fresh, { thenSaves }) => {
      setQuoted({ address, link, quote: fresh })
      if (thenSaves && coverFor(fresh).canSave) save(fresh)
    },
    // A failed new quote also drops the earlier one, so the next save has to ask again.
    onFailure: () => setQuoted(undefined),
  })
  // Tells which button started the request, so that only that one shows as busy. It keeps its
  // value afterwards, because the error text depends on it too.
  const [isSaving, setIsSaving] = useState(false)
  const ask = (thenSaves: boolean) => {
    setIsSaving(thenSaves)
    void quoting.run({ thenSaves })
  }
  const { isRunning } = quoting
  // Either part is enough: quoteDelivery sends the link as the address when the address is empty.
  const hasPlace = Boolean(address || link)

  return (
    <Dialog
      {...control}
      title="Datos de entrega"
      note="Ingresa dirección o un enlace con coordenadas (Google Maps)."
      ignoresBackdrop
      isBusy={isRunning && isSaving}
    >
      <div className="grid gap-4">
        {saved && before && isChanged && <UnsavedNote />}
        {!cover.isAllowed && (
          <Notice tone="warning" title="Saldo de tienda insuficiente">
            <p className="mb-2">
              Se requieren al menos {FIRES_FOR_DELIVERY} fuegos para habilitar el servicio de
              delivery. Actualmente tienes {formatCount(cover.balance)} 🔥.
            </p>
            <BuyFires>Recargar billetera</BuyFires>
          </Notice>
        )}
        <p className="text-note text-soft">
          Origen (tienda) <b className="block text-body text-ink">{store.name || 'Tienda'}</b>{' '}
          {origin}
        </p>
        <TextArea
          label="Dirección / referencia"
          placeholder="Calle, edificio, punto de referencia..."
          readOnly={isRunning}
          hint={isOwnAddress && !link && 'Es la dirección de la tienda: escribe la del cliente.'}
          onFocus={(event) => isOwnAddress && selectText(event)}
          value={typed.address}
          onChange={(next) => setTyped({ ...typed, address: next })}
        />
        <TextField
          label="Link (opcional)"
          inputMode="url"
          placeholder="https://maps.google.com/?q=10.49,-66.87"
          readOnly={isRunning}
          hint={
            link &&
            typed.link === saved?.link &&
            typed.address !== saved.address &&
            'El transportista sigue este link: si va a otra parte, cámbialo o bórralo.'
          }
          value={typed.link}
          onChange={(next) => setTyped({ ...typed, link: next })}
        />
        <Button
          look="quiet"
          isBusy={isRunning && !isSaving}
          disabled={isRunning || !cover.isAllowed}
          onClick={() =>
            hasPlace ? ask(false) : toast.error('Ingresa un destino o link para cotizar')
          }
        >
          {isRunning && !isSaving ? 'Cotizando...' : 'Cotizar con Valhalla'}
        </Button>
        {quote && control.isOpen && (
          <QuoteDetails {...{ quote, cover }} walletAddress={wallet?.address} />
        )}
        {quoting.error && (
          <div role="alert">
            <Notice tone="bad">
              {getBackendErrorMessage(
                quoting.error,
                isSaving ? 'No se pudo cotizar el delivery' : 'No se pudo cotizar',
              )}
            </Notice>
          </div>
        )}
        {!cover.canSave && <BuyFires>Comprar fuegos</BuyFires>}
        {saved && (
          <Button look="plain" size="small" onClick={() => onSave(null)}>
            Quitar delivery
          </Button>
        )}
      </div>
      <DialogActions>
        <Button look="quiet" disabled={isRunning && isSaving} onClick={control.onClose}>
          Cancelar
        </Button>
        <Button
          isBusy={isRunning && isSaving}
          disabled={!hasPlace || isRunning || !cover.canSave}
          onClick={() => (quote ? save(quote) : ask(true))}
        >
          {isRunning && isSaving ? 'Guardando...' : 'Guardar'}
        </Button>
      </DialogActions>
    </Dialog>
  )
}
