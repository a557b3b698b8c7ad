/*
 * Shows the ride on a map with links to open it elsewhere. The map also takes points that aren't
 * priced yet, while the links and the route view rely on the quote's own points.
 */
import { OutwardLink } from '../map/OutwardLink'
import { mapDirectionsLink, mapPointLink } from '../mapLinks'
import { MapView } from '../MapView'
import { validPoint } from '../points'
import type { LatLng, TransportQuote } from '../records'
import { figuresOf } from './quotes'

/** The ride's ends, as far as they are known, and the route that was priced. */
export function RouteMap({
  quote,
  ...ends
}: Record<'from' | 'to', LatLng | null> & { quote: TransportQuote | null }) {
  const priced = { from: validPoint(quote?.from?.coords), to: validPoint(quote?.to?.coords) }
  // Each end falls back by itself: a quote with a valid origin but no valid destination shows its
  // own origin and the form's destination. With neither end known, nothing is rendered.
  const [from, to] = [priced.from ?? ends.from, priced.to ?? ends.to]
  if (!from && !to) return null
  return (
    <section>
      <div className="flex min-h-11 flex-wrap items-center gap-x-3 whitespace-nowrap">
        <p className="mr-auto text-section">
          {from && to ? 'Mapa / Ruta' : 'Mapa / Ubicación actual'}
        </p>
        <OutwardLink href={mapDirectionsLink(priced.from, priced.to)}>Abrir ruta</OutwardLink>
        <OutwardLink href={priced.to && mapPointLink(priced.to)}>Abrir destino</OutwardLink>
      </div>
      <MapView
        className="h-72"
        view={priced.from && priced.to ? 'route' : 'destination'}
        fromCoords={from}
        toCoords={to}
        routeGeometry={quote && figuresOf(quote).route?.geometry}
      />
    </section>
  )
}
