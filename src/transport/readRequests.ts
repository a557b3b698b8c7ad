import { http } from '@/core/net/http'
import { sharedKey } from '@/core/net/queryClient'
import type { TransportKind, TransportRequest } from './records'

/** Begins the key of every read of requests: a change of one touches the board, the frame, the lobby. */
export const REQUESTS = sharedKey('transport-requests')

/** The requests that the signed-in person may see. */
export async function readRequests(
  params: { kind?: TransportKind; status?: 'open' },
  signal: AbortSignal,
): Promise<TransportRequest[]> {
  const answer = await http.get<{ requests?: TransportRequest[] } | undefined>(
    '/api/transport/requests',
    { params, signal },
  )
  return Array.isArray(answer?.requests) ? answer.requests : []
}
