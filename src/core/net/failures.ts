import { toast } from '@/ui/overlays/toast'

/** The JSON body of a refusal. Some refusals have further fields, which their screens read. */
export interface BackendError {
  error?: string
  code?: string
  message?: string
  [field: string]: unknown
}

/**
 * A failed call. It contains only the method and the path of the request, so that logging or
 * showing it reveals neither the bearer nor the body.
 */
export class HttpFailure extends Error {
  override name = 'HttpFailure'
  /** True once the user has been told, so that no other screen says it again. */
  wasSaid = false
  /** Whether a read was given up because its answer took too long. */
  isTimedOut = false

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

/**
 * What a screen says when the back end gives no text. A text that blames the user ("Contraseña
 * incorrecta") fits only a refusal, so it comes with another one for all other failures.
 */
export type FailureText = string | { refused: string; otherwise: string }

const NO_ANSWER = 'No llegó respuesta: revisa tu conexión.'
const TOO_OFTEN = 'Demasiados intentos: espera un momento.'

const withReason = (text: string, reason: string) => text && `${text.replace(/\.$/, '')}. ${reason}`

/** Words by which one knows a message for programmers. Users read Spanish. */
const PROGRAM_TEXT =
  /\b(internal server|bad (gateway|request)|service unavailable|too many requests|unauthorized|forbidden|not found|invalid|failed|cannot|is not|does not|undefined|violates|syntax error|time(d )?out|websocket error|xhr \w+ error|ECONN\w+)\b/i

const forPeople = (text: unknown) =>
  typeof text === 'string' && text !== '' && !PROGRAM_TEXT.test(text) && !isTokenError(text)
    ? text
    : undefined

/** The text to show for a failure: the back end's own words, else the screen's. */
export function getBackendErrorMessage(error: unknown, fallback: FailureText = ''): string {
  const { refused, otherwise } =
    typeof fallback === 'string' ? { refused: fallback, otherwise: fallback } : fallback
  if (!(error instanceof HttpFailure)) {
    // Screens throw a plain Error, and a socket answers with a record. A TypeError is a bug.
    const isBug = error instanceof Error && error.name !== 'Error'
    const message = (error as { message?: unknown } | null | undefined)?.message
    return (isBug ? undefined : forPeople(message)) ?? otherwise
  }
  const { status, body } = error
  if (status === undefined) return withReason(otherwise, NO_ANSWER)
  if (status === 401 && isTokenError(body?.error)) return 'Inicia sesión para continuar.'
  const words = forPeople(body?.error) ?? forPeople(body?.message)
  if (status === 429) return words ?? withReason(otherwise, TOO_OFTEN)
  return words ?? (status < 500 ? refused : otherwise)
}

/** The status that a call was refused with; undefined when no answer came. */
export const statusOf = (error: unknown): number | undefined =>
  error instanceof HttpFailure ? error.status : undefined

/** Whether the user has been told of a failure already. */
export const wasSaid = (error: unknown): boolean =>
  (error as { wasSaid?: unknown } | null | undefined)?.wasSaid === true

/** Whether the failure is an expired session, of which the dialog to sign in again tells. */
export const wasExpirySaid = (error: unknown): boolean =>
  error instanceof HttpFailure && error.status === 401 && error.wasSaid

/** Whether the call may have worked all the same: its answer is missing, or the back end failed. */
export const isOutcomeUnknown = (error: unknown): boolean =>
  error instanceof HttpFailure && (error.status === undefined || error.status >= 500)

/** Whether the back end refused a call before looking at its content. */
export const wasTurnedAway = (error: unknown): boolean =>
  [401, 403, 408, 426, 429].includes(statusOf(error) ?? 0)

/** The toast of each failure that was shown. */
const toastsOf = new WeakMap<Error, string>()

/** Shows a failure as a toast, unless the user has been told already. */
export function showFailure(error: unknown, fallback: FailureText): void {
  if (wasSaid(error)) return
  const said = toast.error(getBackendErrorMessage(error, fallback))
  if (error instanceof Error) toastsOf.set(error, said)
  if (error instanceof HttpFailure) error.wasSaid = true
}

/** Takes the toast of a failure away, if it was shown. */
export function hideFailure(error: Error | null): void {
  const said = error && toastsOf.get(error)
  if (said) toast.dismiss(said)
}

/** Writes a failure to the console without the request that caused it. */
export function logFailure(what: string, error: unknown): void {
  const detail =
    error instanceof HttpFailure
      ? `${error.message} ${error.body?.error ?? error.body?.message ?? ''}`
      : String((error as Error | null)?.message ?? error)
  console.warn(what, detail)
}

/** For the `catch` of a read: reports its failure unless the screen has closed, and rethrows it. */
export const unlessGone =
  (signal: AbortSignal, tell: (error: unknown) => void) =>
  (error: unknown): never => {
    if (!signal.aborted) tell(error)
    throw error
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
