/*
 * Draws a quoted route on a map, under a heading with links that open it elsewhere. Both
 * simulators' results use it: the ride passes its two points and geometry, and the delivery also
 * asks for a link to the destination alone. The points decide what is shown, as the map takes its
 * route view only when both are present.
 */
import { ExternalLink } from 'lucide-react'
import { mapDirectionsLink, mapPointLink } from '@/transport/mapLinks'
import { MapView } from '@/transport/MapView'
import type { LatLng } from '@/transport/records'

const OutwardLink = ({ href, children }: { href: string; children: string }) => (
  <a
    href={href}
    target="_blank"
    rel="noreferrer"
    className="inline-flex min-h-11 items-center gap-1.5 text-note text-soft hover:text-ink"
  >
    {children}
    <ExternalLink className="size-4" />
  </a>
)

/** The route of a simulated price. */
export function QuotedRoute({
  from,
  to,
  geometry,
  linksTarget = false,
}: {
  /**
   * May be null, in which case the map falls back to its destination view.
   */
  from: LatLng | null
  to: LatLng | null
  /**
   * Passed on to MapView untouched, so checking its shape is left to that component.
   */
  geometry?: unknown
  /** Whether to link the destination by itself too. */
  linksTarget?: boolean
}) {
  // Can come back empty, and then the link is left out.
  const directions = mapDirectionsLink(from, to)
  return (
    <section>
      <div className="flex flex-wrap items-center gap-x-4">
        <h3 className="mr-auto text-section">Mapa / Ruta</h3>
        {directions && <OutwardLink href={directions}>Abrir ruta</OutwardLink>}
        {linksTarget && to && <OutwardLink href={mapPointLink(to)}>Abrir destino</OutwardLink>}
      </div>
      <MapView
        className="h-72"
        view={from && to ? 'route' : 'destination'}
        fromCoords={from}
        toCoords={to}
        routeGeometry={geometry}
      />
    </section>
  )
}
