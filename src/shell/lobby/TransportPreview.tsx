/*
 * Previews open ride requests in the lobby as one large button that leads to the transport page.
 * The requests come from a polled query, without the user's own rides, and at most three are
 * drawn. Only when that query has settled and leaves nothing to show does a second query count the
 * stores' orders, and that count fills the empty space.
 */
import { useQuery } from '@tanstack/react-query'
import { useNavigate } from 'react-router'
import { formatDateTime, formatFires } from '@/core/format'
import { paths } from '@/core/links/paths'
import { useAuth } from '@/core/session/session'
import { endLabel } from '@/transport/locations'
import type { TransportRequest } from '@/transport/records'
import { isOwnRide } from '@/transport/riders'
import { CardButton } from '@/ui/Card'
import { hasFailed, ReadFailure } from '@/ui/lists/Loaded'
import { lobbyQueries } from './queries'

/**
 * Tied to the layout: three lines of h-14 fill the h-42 area exactly, so a higher number needs a
 * higher area.
 */
const MOST_SHOWN = 3

function RequestLine({ request }: { request: TransportRequest }) {
  // The fare may be null or undefined, and is then left out; a fare of 0 is still shown.
  const { kind, created_at, fare_fires } = request
  const { user } = useAuth()
  // An empty label also falls back to the general word, so the arrow has text on both sides.
  const origin = endLabel(request, 'from', user?.id) || 'Origen'
  const destination = endLabel(request, 'to', user?.id) || 'Destino'
  return (
    <span className="flex h-14 items-center gap-3">
      <span aria-hidden>{kind === 'delivery' ? '📦' : '🚗'}</span>
      <span className="min-w-0 flex-1">
        <span className="line-clamp-2 text-note leading-tight font-semibold">
          {origin} → {destination}
        </span>
        <span className="block text-note text-faint">{formatDateTime(created_at)}</span>
      </span>
      {fare_fires !== null && fare_fires !== undefined && (
        <span className="font-semibold">{formatFires(fare_fires)}</span>
      )}
    </span>
  )
}

/** The newest open requests, for drivers; a press opens all of them. */
export function TransportPreview() {
  const navigate = useNavigate()
  const read = useQuery(lobbyQueries.transport)
  const { isPending } = read
  const { user } = useAuth()
  // Own rides are removed before the list is cut: of five requests with one of the user's own,
  // four remain and the first three are shown. If all are the user's own, the list counts as empty
  // and the stores' orders are asked for.
  const requests = (read.data ?? []).filter((one) => !isOwnRide(one, user?.id))
  // Stores' orders are on the same page, and are mentioned while there is no ride.
  const { data: waiting = 0 } = useQuery({
    ...lobbyQueries.deliveries,
    enabled: !isPending && requests.length === 0,
  })
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // each render.
  if (hasFailed(read))
    return <ReadFailure read={read} failure="No pudimos leer las solicitudes de transporte" />
  return (
    <CardButton onClick={() => void navigate(paths.transport)}>
      <span className="flex items-center gap-3">
        <span className="min-w-0 flex-1">
          <span className="block text-section">Solicitudes de Transporte</span>
          <span className="block text-note text-soft">Ver solicitudes entrantes</span>
        </span>
        <span className="font-semibold text-accent">Abrir</span>
      </span>
      {/* It is as high without a request as with three, so that a new one moves nothing. */}
      <span className="mt-2 flex h-42 flex-col">
        {requests.length > 0 ? (
          requests
            .slice(0, MOST_SHOWN)
            .map((request) => <RequestLine key={request.id} request={request} />)
        ) : (
          <span className="m-auto text-soft">
            {isPending
              ? 'Cargando solicitudes…'
              : waiting > 0
                ? `📦 Pedidos de tiendas por llevar: ${waiting}`
                : 'No hay solicitudes abiertas.'}
          </span>
        )}
      </span>
    </CardButton>
  )
}
