import { http } from '@/core/net/http'
import type { TransportKind, TransportRequest } from './records'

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
