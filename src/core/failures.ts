import { toast } from '@/ui/toast'

/** The JSON body of a refusal. Screens read further fields of their case from it. */
export interface BackendError {
  error?: string
  code?: string
  message?: string
  [field: string]: unknown
}

/**
 * A failed call. It holds nothing of the request but its method and path, so that it can be
 * logged or shown without giving away the bearer or what was posted.
 */
export class HttpFailure extends Error {
  override name = 'HttpFailure'
  /** True once the user has been told, so that no screen says it again. */
  wasSaid = false

  constructor(
    readonly method: string,
    readonly path: string,
    /** Absent when no answer came. */
    readonly status?: number,
    readonly body?: BackendError,
    readonly retryAfter?: string | null,
  ) {
    super(`${method} ${path}: ${status ?? 'no answer'}`)
  }
}

const ownText = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined)

/** The text to show for a failure: the back end's own words, else the fallback. */
export function getBackendErrorMessage(error: unknown, fallback = ''): string {
  if (error instanceof HttpFailure) {
    return ownText(error.body?.error) ?? ownText(error.body?.message) ?? fallback
  }
  // What a screen raised itself, or a socket's acknowledgement.
  const message = (error as { message?: unknown } | null | undefined)?.message
  return ownText(message) ?? fallback
}

/** The status that a call was refused with; none when no answer came. */
export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpFailure ? error.status : undefined

/** Whether the call may have done its work all the same: only its answer is missing. */
export const isOutcomeUnknown = (error: unknown): boolean =>
  error instanceof HttpFailure && (error.status === undefined || error.status >= 500)

/** Shows a failure as a toast, unless the user has been told already. */
export function showFailure(error: unknown, fallback: string): void {
  if (error instanceof HttpFailure && error.wasSaid) return
  toast.error(getBackendErrorMessage(error, fallback))
  if (error instanceof HttpFailure) error.wasSaid = true
}

/** Writes a failure to the console without the request that caused it. */
export function logFailure(what: string, error: unknown): void {
  const detail =
    error instanceof HttpFailure
      ? `${error.message} ${getBackendErrorMessage(error)}`
      : String((error as Error | null)?.message ?? error)
  console.warn(what, detail)
}

const TOKEN_ERRORS = [
  'invalid token',
  'token expired',
  'no token provided',
  'user not found',
  'token inválido',
  'token expirado',
]

/** Whether a refusal means that the session itself is over. */
export function isTokenError(text: unknown): boolean {
  const lower = typeof text === 'string' ? text.toLowerCase() : ''
  return TOKEN_ERRORS.some((known) => lower.includes(known))
}
