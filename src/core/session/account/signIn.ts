/*
 * Signs a user in by Telegram or by e-mail and password, and registers new accounts. Each way
 * posts to the back end, hands the token and the user record of the answer to the caller's
 * `persist`, and reports the outcome as an object with `success`. A refused or unanswered request
 * ends in such a result too, after its failure has been shown. Registration also keeps a note in
 * the tab's storage, so that a repeated try can sign in to an account which an unanswered one had
 * created.
 */
import {
  type BackendError,
  getBackendErrorMessage,
  HttpFailure,
  isOutcomeUnknown,
  logFailure,
  showFailure,
  statusOf,
} from '@/core/net/failures'
import { http } from '@/core/net/http'
import { loadCode } from '@/core/screens/loadCode'
import { readStored, writeStored } from '@/core/storage'
import { toast } from '@/ui/overlays/toast'
import { tabArea } from '../privateDraft'
import { forgetInvite, readInvite, readReferral } from '../referral'
import { telegramWebApp } from '../telegram'
import type { SignInAnswer, User, UserRecord } from '../user'

type Failed = { success: false; error: string }
/**
 * With `success` false, `needs_password_setup` tells the two remaining cases apart: the plain
 * failure declares it as undefined, so a check of it narrows the type.
 */
export type CredentialsResult =
  | { success: true; user: User }
  | (Failed & { needs_password_setup?: undefined })
  | {
      success: false
      needs_password_setup: true
      user_id: string
      username: string
      has_security_answer: boolean
    }
export type RegisterResult =
  | { success: true; user: User }
  | (Failed & { fieldErrors: Record<string, string> })

export interface Registration {
  username: string
  email: string
  password: string
  ref?: string
}

export type TelegramResult = { success: true } | Failed
export type PersistSession = (token: string, user: UserRecord) => User

const WELCOME = '¡Bienvenido a TARVOQOR!'
const SIGN_IN_FAILED = 'Error al iniciar sesión'
/** The e-mail of a registration whose answer never came: its account may exist. */
const UNANSWERED_KEY = 'tq_unanswered_registration'

/**
 * The returned text is the one for this same error and fallback, so a caller can place it in a
 * form without working it out again.
 */
function failed(error: unknown, fallback: string): Failed {
  showFailure(error, fallback)
  return { success: false, error: getBackendErrorMessage(error, fallback) }
}

export async function signInWithTelegram(persist: PersistSession): Promise<TelegramResult> {
  const initData = telegramWebApp()?.initData
  if (!initData) return failed({ message: 'Telegram WebApp no disponible' }, SIGN_IN_FAILED)
  try {
    const answer = await http.post<SignInAnswer>('/api/auth/login-telegram', {
      initData,
      ref: readReferral(),
      ruvoToken: readInvite(),
    })
    persist(answer.token, answer.user)
    toast.success(WELCOME)
    return { success: true }
  } catch (error) {
    logFailure('Telegram:', error)
    return failed(error, SIGN_IN_FAILED)
  }
}

// A 403 may only mean that the account has no password yet: the page says that itself.
const sendCredentials = (email: string, password: string) =>
  http.post<SignInAnswer>(
    '/api/auth/login-email',
    { email, password },
    { __suppress403Toast: true },
  )

export async function signInWithCredentials(
  persist: PersistSession,
  identifier: string,
  password: string,
): Promise<CredentialsResult> {
  try {
    const answer = await sendCredentials(identifier, password)
    const user = persist(answer.token, answer.user)
    toast.success(WELCOME)
    return { success: true, user }
  } catch (error) {
    // A failure that isn't an `HttpFailure` has no body; the empty object then fails both tests
    // below and ends as a plain failure.
    const body: BackendError = (error instanceof HttpFailure && error.body) || {}
    if (body.code !== 'NEEDS_PASSWORD_SETUP' && body.needs_password_setup !== true) {
      return failed(error, SIGN_IN_FAILED)
    }
    // Neither shown nor logged as a failure: the caller gets what it needs to go on with setting a
    // password.
    return {
      success: false,
      needs_password_setup: true,
      user_id: String(body.user_id),
      username: String(body.username),
      has_security_answer: Boolean(body.has_security_answer),
    }
  }
}

/** Registers an account, or signs in if the last try had created it without an answer. */
async function sendRegistration({ username, email, password, ref }: Registration) {
  // Must be read before the new note overwrites it, or `mayExist` would be true for every try.
  const unanswered = readStored(UNANSWERED_KEY, tabArea())
  const mayExist = unanswered === email
  // Noted before the call: the phone may close the page before the answer comes.
  writeStored(UNANSWERED_KEY, email, tabArea())
  try {
    return await http.post<SignInAnswer>('/api/auth/register', {
      username,
      email,
      password,
      ruvoToken: readInvite(),
      ref: ref?.trim() || null,
    })
  } catch (error) {
    // This try got an answer, so the e-mail of an earlier one without any is noted again: its
    // account may exist.
    if (!isOutcomeUnknown(error)) writeStored(UNANSWERED_KEY, unanswered, tabArea())
    // Example: a first try gets no answer and leaves its e-mail noted. A second with the same
    // e-mail gets 409, so the account may be the user's own and the given password is tried. With
    // another e-mail noted, or none, the 409 stands.
    if (statusOf(error) !== 409 || !mayExist) throw error
    // If the sign-in is refused, the 409 is reported, since that is what concerns the
    // registration. If it gets no answer, that failure is reported instead, and the note stays for
    // a further try.
    return sendCredentials(email, password).catch((refusal: unknown) => {
      throw isOutcomeUnknown(refusal) ? refusal : error
    })
  }
}

export async function signUp(persist: PersistSession, form: Registration): Promise<RegisterResult> {
  try {
    const answer = await sendRegistration(form)
    const user = persist(answer.token, answer.user)
    // The invite and the note go only after success, as a repeated try needs both.
    forgetInvite()
    writeStored(UNANSWERED_KEY, null, tabArea())
    toast.success(answer.message || '¡Registro exitoso!')
    return { success: true, user }
  } catch (error) {
    const result = failed(error, 'Error al registrar usuario')
    const { status, body } = error instanceof HttpFailure ? error : {}
    // Without an answer, no field is to blame.
    if (!status) return { ...result, fieldErrors: {} }
    // The table of texts is loaded only once a registration has been refused.
    const { registrationFieldErrors } = await loadCode(() => import('./registrationErrors'))
    return { ...result, fieldErrors: registrationFieldErrors(status, body, result.error) }
  }
}
