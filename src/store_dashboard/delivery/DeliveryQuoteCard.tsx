/*
 * Quotes the trip from the store to a customer's address or map link and shows distance, duration
 * and fare. The card keeps no state of its own: the typed text, the link and the quote come in as
 * props, and edits go back through onType and onLink. The quote button turns both fields into one
 * place and hands it to quoting.ask. The result comes back through the same quoting object, as a
 * quote that draws the figures or as an error text above them.
 */
import { formatAmount } from '@/core/format'
import { positive, toNumber } from '@/core/numbers'
import { extractCoordsFromText } from '@/core/places/typedPlace'
import type { Store } from '@/store/records'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { TextArea, TextField } from '@/ui/fields/TextField'
import { addressOfStore, placeOf } from './fares'
import { distanceText, fareText, QuoteError, QuoteFigure, QuoteFigures } from './quoteParts'
import type { useRouteQuote } from './useRouteQuote'

export function DeliveryQuoteCard({
  store,
  quoting,
  destination,
  typed,
  link,
  onType,
  onLink,
}: {
  store: Store
  quoting: ReturnType<typeof useRouteQuote>
  /** The address to quote: the typed text, else the store's own address. */
  destination: string
  /**
   * The text as it stands in the field. It can be empty while destination is not, and leaving the
   * field then puts destination back into it.
   */
  typed: string
  link: string
  onType: (text: string) => void
  onLink: (link: string) => void
}) {
  const { quote } = quoting
  // Anything that does not read as a positive number shows as N/D instead of minutes. A duration
  // of 754 seconds gives 754 / 60 = 12.57, shown as 13 min.
  const seconds = positive(quote?.duration_seconds)
  const ownAddress = addressOfStore(store)
  // Whether the link holds coordinates decides two things: if the store's own address may stand
  // beside it, and which of the two the hint names as the target.
  const point = extractCoordsFromText(link)
  const isOwnAddress = destination === ownAddress
  // Beside a link without coordinates, the store's own address would give a trip from the store to itself.
  const address = isOwnAddress && link && !point ? '' : destination
  // With an address, that text is both the address and the label, and coordinates from the link
  // are added to it. Without one, the raw link goes out as the address under the label 'Entrega',
  // so a link that holds no coordinates still reaches the quote.
  const ask = () =>
    quoting.ask({ to_location: placeOf(address || link, address || 'Entrega', link) })

  return (
    <Card role="group" aria-label="Cotización" className="grid gap-4">
      <div className="flex flex-wrap justify-between gap-3">
        <div className="min-w-0">
          <p className="text-note text-soft">Origen (tienda)</p>
          <h2 className="text-section">{store.name || 'Tienda'}</h2>
          <p className="text-note text-soft">
            {ownAddress ||
              'Sin dirección. Escribe en «Configuración» dónde se recogen tus pedidos.'}
          </p>
        </div>
        <p className="text-note text-faint sm:text-right">
          <span className="block font-semibold text-accent">Valhalla (delivery)</span>
          Calcula costo y distancia
        </p>
      </div>
      <div className="grid items-start gap-3 md:grid-cols-2">
        <TextArea
          label="Destino / Dirección"
          rows={2}
          placeholder="Calle, edificio, referencia..."
          // Locked while a quote is being read, as the answer belongs to this text.
          readOnly={quoting.isRunning}
          value={typed}
          onChange={onType}
          // Only when the field is left: refilling it earlier would disturb the typing.
          onBlur={() => typed !== destination && onType(destination)}
        />
        <TextField
          label="Link (Google Maps opcional)"
          placeholder="https://maps.google.com/?q=lat,lng"
          readOnly={quoting.isRunning}
          // Says which of the two is quoted, as the other may be left from the last customer.
          hint={
            link && !isOwnAddress && `La tarifa es hasta ${point ? 'este link' : 'la dirección'}.`
          }
          value={link}
          onChange={onLink}
        />
      </div>
      <div className="flex flex-wrap gap-2 max-sm:*:grow">
        <Button
          size="small"
          disabled={!destination && !link}
          isBusy={quoting.isRunning}
          onClick={() => void ask()}
        >
          {quoting.isRunning ? 'Cotizando...' : 'Cotizar con Valhalla'}
        </Button>
        <Button look="plain" size="small" onClick={() => quoting.clear()}>
          Limpiar cotización
        </Button>
      </div>
      <QuoteError>{quoting.error}</QuoteError>
      {quote && (
        <QuoteFigures>
          <QuoteFigure label="Distancia" value={distanceText(quote.distance_km)} />
          <QuoteFigure
            label="Duración"
            value={seconds ? `${Math.round(seconds / 60)} min` : 'N/D'}
          />
          <QuoteFigure label="Tarifa" value={fareText(quote.fare_fires)}>
            {toNumber(quote.fare_usdt, null) !== null && `≈ ${formatAmount(quote.fare_usdt)} USDT`}
          </QuoteFigure>
        </QuoteFigures>
      )}
    </Card>
  )
}
