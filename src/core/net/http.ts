import { compareClocks } from '@/core/dates/backendClock'
import { DEFAULT_DOWNLOAD_URL, getAppVersion, openOutside } from '@/core/device/nativeShell'
import { baseOrigin, isNativeShell, isProductionHost } from '@/core/environment'
import { withQuery } from '@/core/links/paths'
import { pause } from '@/core/pause'
import { expireSession, pendingRenewal } from '@/core/session/expiry'
import { admitCall } from '@/core/session/otherTabs'
import { isOwnSession, ownToken } from '@/core/session/storedSession'
import { API_BASE_URL } from '@/core/settings'
import { isRecord } from '@/core/wire'
import { createListeners } from '@/ui/listeners'
import { toast } from '@/ui/overlays/toast'
import { downloadFile } from './downloadFile'
import { takeEarlyRead } from './earlyReads'
import { type BackendError, getBackendErrorMessage, HttpFailure, isTokenError } from './failures'
import { rateLimitLeft } from './polling'
import { holdBackFor } from './queryClient'
import { readBody } from './readBody'

export interface AppVersionInfo {
  minVersion?: string
  latestVersion?: string
  downloadUrl?: string
  currentVersion?: string
}

export interface RequestOptions {
  /** Query parameters; absent values are left out. */
  params?: Record<string, string | number | boolean | null | undefined>
  headers?: Record<string, string>
  signal?: AbortSignal
  /** For a read that is refused to users without the right to it: shows no toast for a 403. */
  __suppress403Toast?: boolean
  /** Sends the call to the back end's own origin. Only the caller handles a refusal. */
  isDirect?: boolean
  /** For a direct call: a 401 still ends the session, and leads to the login. */
  heedsExpiry?: boolean
  /** A 429 concerns only this call ("try again in an hour"), and delays no poll. */
  hasOwnRateLimit?: boolean
  /** Gives the answer as a `Blob`; a refusal is still read as JSON. */
  isFile?: boolean
  /** For a poll: an answer that hasn't changed isn't sent again, which saves data. */
  isPolled?: boolean
}

/** Let the back end say "not changed"; with "no-cache" it sends the whole answer again. */
const UNLESS_SAME = { 'Cache-Control': 'max-age=0', Pragma: '' }
/** The polls under way. The browser delays another call to the same address for up to 20 s. */
const awaited = new Set<string>()

/** How long an answer may take. After that a read is given up, and a write says that it is slow. */
export const PATIENCE_MS = 30_000

/** Opens the update dialog, or adds to what it shows; true when this call has opened it. */
let openUpdateDialog: ((info: AppVersionInfo) => boolean) | undefined
export function setOpenUpdateDialog(open: typeof openUpdateDialog): void {
  openUpdateDialog = open
}

const refusedRights = createListeners()
/** Calls a listener at each 403, for a screen that only some roles may see. */
export const watchRefusedRights = refusedRights.watch

async function attachSessionHeaders({ headers, method }: Request): Promise<void> {
  const setDefault = (name: string, value: string) => {
    if (!headers.has(name)) headers.set(name, value)
  }
  const token = ownToken()
  if (token) headers.set('Authorization', `Bearer ${token}`)
  if (rateLimitLeft() > 0) headers.set('x-client-rate-limited', '1')
  if (method === 'GET') {
    setDefault('Cache-Control', 'no-cache')
    setDefault('Pragma', 'no-cache')
  }
  const version = await getAppVersion()
  if (version) setDefault('x-app-version', version)
}

async function fetchAnswer(
  address: string,
  method: string,
  body: unknown,
  { headers, signal, isPolled }: RequestOptions,
): Promise<Response> {
  const isForm = body instanceof FormData
  const request = new Request(address, {
    method,
    body: isForm ? body : JSON.stringify(body),
    headers: isPolled ? { ...UNLESS_SAME, ...headers } : headers,
    credentials: 'include',
    signal,
  })
  // For a form the browser sets the type itself, with the boundary between its parts.
  if (!isForm && body !== undefined) request.headers.set('content-type', 'application/json')
  await attachSessionHeaders(request)
  return takeEarlyRead(request) ?? fetch(request)
}

async function refusalOf(response: Response, method: string, path: string): Promise<HttpFailure> {
  const body = await readBody(response).catch(() => undefined)
  return new HttpFailure(
    method,
    path,
    response.status,
    typeof body === 'object' && body !== null ? (body as BackendError) : undefined,
    response.headers.get('retry-after'),
  )
}

/** `success: false` is no refusal in these answers, but a result such as a lost battle. */
const TELLS_SUCCESS = /^\/api\/(games|bexo|\w+\/matchmaking)\//

/** Some refusals have status 200: unnoticed, the screen would say "Enviado" of unsent Fires. */
const isRefusal = (body: unknown, path: string): boolean =>
  isRecord(body) &&
  !TELLS_SUCCESS.test(path) &&
  (body.success === false || body.ok === false || Object.keys(body).join() === 'error')

/** Shows the update dialog. The first call also opens the download page. */
export function demandUpdate(info: AppVersionInfo): void {
  const downloadUrl = info.downloadUrl || DEFAULT_DOWNLOAD_URL
  if (!openUpdateDialog?.({ ...info, downloadUrl })) return
  void openOutside(downloadUrl)
  toast.error('Actualización obligatoria. Debes actualizar para continuar.')
}

/** A 401 of these calls concerns what was typed, or a session that is ending anyway. */
const KEEPS_SESSION = /\/(check-password|change-password|auth\/login-|auth\/logout)/

function accessDeniedText(failure: HttpFailure): string {
  const error = getBackendErrorMessage(failure)
  const level = failure.body?.store_level
  const withLevel = (text: string, required: string) =>
    typeof level === 'number'
      ? `${text} (nivel actual: ${level}. Se requiere nivel ${required})`
      : text
  if (error.includes('Acceso a billetera y tokens no permitido para tu nivel de tienda')) {
    return withLevel('Tu tienda no tiene acceso a billetera y tokens.', '2 o 3')
  }
  if (error.includes('Acceso a juegos no permitido para tu nivel de tienda')) {
    return withLevel('Tu tienda no tiene acceso a juegos.', '3')
  }
  return getBackendErrorMessage(failure, 'Acceso no permitido')
}

interface Attempt<T> {
  options: RequestOptions
  retriesDone: number
  /** The bearer that the call was sent with: a late refusal must not end the next session. */
  token: string | null
  /** Sends a read again; absent for a write, which must not be repeated. */
  sendAgain?: () => Promise<T>
}

/** What the whole application does about a refusal, before its caller gets it. */
export async function handleHttpError<T>(failure: HttpFailure, attempt: Attempt<T>): Promise<T> {
  const { status, method, path, body } = failure
  const { options, retriesDone, token, sendAgain } = attempt
  if (status === 426 && isNativeShell) {
    demandUpdate((body ?? {}) as AppVersionInfo)
    failure.wasSaid = true
  } else if (status === 429 && !options.hasOwnRateLimit) {
    const asked = Number(failure.retryAfter)
    const seconds = Number.isFinite(asked) && asked > 0 ? asked : 5
    holdBackFor(seconds)
    console.warn(
      `Rate limit alcanzado (429). retry-after=${seconds}s, method=${method.toLowerCase()}, retry=${retriesDone}`,
    )
    if (sendAgain && retriesDone < 2) {
      await pause(Math.max(seconds, retriesDone + 1) * 1000)
      options.signal?.throwIfAborted()
      return sendAgain()
    }
  } else if (status === 401 && isTokenError(body?.error) && !KEEPS_SESSION.test(path)) {
    if (isOwnSession() && token === ownToken()) expireSession()
    if (token && pendingRenewal()) {
      // The dialog that asks to sign in again says enough.
      failure.wasSaid = true
      if (sendAgain && retriesDone < 2) return sendAgain()
    }
  } else if (status === 403) {
    refusedRights.tell()
    if (!options.__suppress403Toast) {
      toast.error(accessDeniedText(failure))
      failure.wasSaid = true
    }
  }
  throw failure
}

function withParams(path: string, params: RequestOptions['params'] = {}): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    if (value !== undefined && value !== null) query.set(name, String(value))
  }
  return withQuery(path, query)
}

/** A signal that aborts with the caller's, and when an answer takes too long. */
function limitTime(callers?: AbortSignal) {
  const controller = new AbortController()
  const abort = () => controller.abort()
  const timer = setTimeout(abort, PATIENCE_MS)
  if (callers?.aborted) abort()
  callers?.addEventListener('abort', abort, { once: true })
  return { signal: controller.signal, lift: () => clearTimeout(timer) }
}

async function send<T>(
  method: string,
  path: string,
  body: unknown,
  options: RequestOptions = {},
  retriesDone = 0,
): Promise<T> {
  await admitCall(method, path)
  const token = ownToken()
  const limit = method === 'GET' ? limitTime(options.signal) : undefined
  const origin = options.isDirect ? API_BASE_URL : baseOrigin
  const address = origin + withParams(path, options.params)
  const isPolled = options.isPolled && !awaited.has(address)
  if (isPolled) awaited.add(address)
  try {
    const signal = limit?.signal ?? options.signal
    const askedAt = Date.now()
    const response = await fetchAnswer(address, method, body, { ...options, signal, isPolled })
    compareClocks(response, askedAt)
    if (!response.ok) throw await refusalOf(response, method, path)
    // A large file may take longer once it has begun to arrive.
    if (options.isFile) limit?.lift()
    const answer = await (options.isFile ? response.blob() : readBody(response))
    // A web page is no answer: a hotspot or a site under repair has sent it, not the back end.
    if (typeof answer === 'string' && /^\s*</.test(answer)) throw new HttpFailure(method, path)
    if (isRefusal(answer, path)) throw await refusalOf(response, method, path)
    return answer as T
  } catch (error) {
    options.signal?.throwIfAborted()
    // Without an answer, the failure names only the call.
    const failure = error instanceof HttpFailure ? error : new HttpFailure(method, path)
    failure.isTimedOut = limit?.signal.aborted ?? false
    if (options.isDirect && !(options.heedsExpiry && failure.status === 401)) throw failure
    const sendAgain =
      method === 'GET' ? () => send<T>(method, path, body, options, retriesDone + 1) : undefined
    return handleHttpError(failure, { options, retriesDone, token, sendAgain })
  } finally {
    limit?.lift()
    if (isPolled) awaited.delete(address)
  }
}

/**
 * The one way to call the back end. Paths begin with "/api/" and have their parts encoded
 * (`apiPath`). Each call gives the answer's body, or throws an `HttpFailure`.
 */
export const http = {
  get: <T>(path: string, options?: RequestOptions) => send<T>('GET', path, undefined, options),
  post: <T>(path: string, body?: unknown, options?: RequestOptions) =>
    send<T>('POST', path, body, options),
  put: <T>(path: string, body?: unknown, options?: RequestOptions) =>
    send<T>('PUT', path, body, options),
  patch: <T>(path: string, body?: unknown, options?: RequestOptions) =>
    send<T>('PATCH', path, body, options),
  delete: <T>(path: string, body?: unknown, options?: RequestOptions) =>
    send<T>('DELETE', path, body, options),
  /** Posts files, each under its field's name: `http.upload('/api/upload', { image: file })`. */
  upload<T>(path: string, fields: Record<string, Blob | string>, options?: RequestOptions) {
    const form = new FormData()
    for (const [name, value] of Object.entries(fields)) form.set(name, value)
    return send<T>('POST', path, form, options)
  },
  /** Saves a file that the back end makes. A plain link would lack the session. */
  async download(path: string, fileName: string, options?: RequestOptions) {
    downloadFile(await send<Blob>('GET', path, undefined, { ...options, isFile: true }), fileName)
  },
}

/** Builds a path whose inserted parts are encoded: apiPath`/api/store/${id}/staff/me`. */
export function apiPath(texts: TemplateStringsArray, ...parts: (string | number)[]): string {
  return texts.reduce(
    (path, text, index) => path + encodeURIComponent(String(parts[index - 1])) + text,
  )
}

declare global {
  interface Window {
    __TQ_FETCH_PATCHED__?: boolean
  }
}

/** Adds the installed version to plain `fetch` calls to the back end, in the Android shell. */
export function wrapFetchWithAppVersion(plainFetch: typeof fetch): typeof fetch {
  return async (input, init) => {
    const version = await getAppVersion().catch(() => null)
    const address = input instanceof Request ? input.url : String(input)
    if (!version || !address.includes('/api/')) return plainFetch(input, init)
    const headers = new Headers(init?.headers ?? (input instanceof Request ? input.headers : {}))
    if (!headers.has('x-app-version')) headers.set('x-app-version', version)
    return plainFetch(input, { ...init, headers })
  }
}

function configure(): void {
  // Written later: to name the place of a console line, the browser parses the running code again,
  // which would now be the whole application.
  setTimeout(() => {
    console.info('API:', baseOrigin)
    console.info('Host:', window.location.hostname)
    console.info('Producción:', isProductionHost)
  })
  if (window.__TQ_FETCH_PATCHED__) return
  window.__TQ_FETCH_PATCHED__ = true
  if (isNativeShell) window.fetch = wrapFetchWithAppVersion(window.fetch.bind(window))
}
if (typeof window !== 'undefined') configure()
