import { paths } from '@/core/links/paths'
import { sitePath } from '@/core/links/sitePaths'
import { logFailure } from '@/core/net/failures'
import { apiPath } from '@/core/net/http'
import { API_BASE_URL } from '@/core/settings'

export interface FoundRoom {
  path: string
  message: string
}

interface Answer {
  redirect_url?: string
  raffle?: unknown
  code?: string
  error?: string
}

const OVER: Record<string, string> = {
  ROOM_FINISHED: 'Esta sala ya finalizó',
  ROOM_CANCELLED: 'Esta sala fue cancelada',
}

/** Calls the back end without a session. `failure` is the text for the user if no answer comes. */
async function ask(
  path: string,
  failure: string,
  readBody = (response: Response): Promise<Answer | null> => response.json(),
): Promise<{ ok: boolean; body: Answer }> {
  try {
    const response = await fetch(API_BASE_URL + path)
    return { ok: response.ok, body: (await readBody(response)) ?? {} }
  } catch (error) {
    logFailure(`${failure}:`, error)
    throw new Error(failure, { cause: error })
  }
}

async function findRaffle(code: string): Promise<FoundRoom> {
  const { ok, body } = await ask(
    apiPath`/api/raffles/v2/${code}`,
    'Error al buscar sala o rifa',
    (response) => response.json().catch(() => null),
  )
  if (!ok || !body.raffle) throw new Error('Sala no encontrada. Verifica el código')
  return { path: paths.raffle(code), message: 'Rifa encontrada, redirigiendo...' }
}

/** The room or raffle with a 6-digit code. If there is none, it throws the text for the user. */
export async function findRoom(code: string): Promise<FoundRoom> {
  const failure = 'Error al buscar sala'
  const { ok, body } = await ask(apiPath`/api/rooms/find/${code}`, failure)
  if (body.code === 'ROOM_NOT_FOUND' && !ok) return findRaffle(code)
  const path = ok ? sitePath(body.redirect_url) : null
  if (!path) throw new Error(OVER[body.code ?? ''] ?? (body.error || failure))
  return { path, message: '¡Sala encontrada! Redirigiendo...' }
}
