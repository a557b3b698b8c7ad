import { useQuery } from '@tanstack/react-query'
import { MapPinOff } from 'lucide-react'
import { EmptyState } from '@/ui/EmptyState'
import { tripEnds } from '../locations'
import { MapView, type MapViewProps } from '../MapView'
import { transportQueries } from '../queries'
import type { TransportRequest } from '../records'

/** A request on the map, along its own route. If it has none, the route is looked up. */
export function RequestMap({ request, ...map }: MapViewProps & { request: TransportRequest }) {
  const { from, to } = tripEnds(request)
  const own = request.route_snapshot?.geometry
  const { data: found } = useQuery(transportQueries.route(own ? null : from, to))
  if (!map.view) {
    return (
      <div className="rounded-card bg-raised">
        <EmptyState icon={<MapPinOff />} title="No hay coordenadas para mostrar el mapa." />
      </div>
    )
  }
  return <MapView fromCoords={from} toCoords={to} routeGeometry={own || found} {...map} />
}
