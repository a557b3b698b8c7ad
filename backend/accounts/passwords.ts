/*
 * Lets users confirm, set, change and recover passwords, and handles the one-time codes that a
 * change needs. A code passes from `sentCodes` to `verifiedCodes` when it is verified, and leaves
 * there when the password has been changed. A forgotten password is replaced by a temporary one
 * after the right security answer, and the user is marked as having to change it. Refusals end a
 * request at once, so the order of the checks decides which answer a client sees and what has been
 * changed by then.
 */
import type { Router } from 'express'
import type { Backend } from '../server/backend.ts'
import { LOCAL_SETTINGS } from '../server/localSettings.ts'
import { refuse } from '../server/refusal.ts'
import { userIn } from '../server/users.ts'
import type { StoredUser, World } from '../server/world.ts'
import { tellOfWaitingWithdrawals } from '../wallet/payouts.ts'
import {
  endSessions,
  findUser,
  ONE_TIME_CODE,
  openSession,
  opensBySms,
  refuseName,
} from './signIn.ts'

const CODE_SECONDS = 600
/**
 * The password after a right security answer, or after a reset by the staff. A site built with this
 * setting names it too.
 */
export const TEMPORARY_PASSWORD = LOCAL_SETTINGS.RESET_TEMPORARY_PASSWORD

/**
 * Without a purpose the key is just the id and a colon. A code verified for some purpose therefore
 * doesn't allow a change of password, which looks up the key without one.
 */
const codeKey = (user: StoredUser, purpose = '') => `${user.id}:${purpose}`

const channelsOf = (user: StoredUser) => ({
  telegram: Boolean(user.tg_id),
  email: Boolean(user.email),
})

/**
 * Relies on `refuse` not returning: callers go on as if the password were right once this function
 * returns. The null check comes first, so that such accounts are asked to create a password.
 */
export function checkPassword(user: StoredUser, typed: string): void {
  if (user.password === null) {
    refuse(400, 'La cuenta no tiene contraseña', { requiresPasswordCreation: true })
  }
  if (user.password !== typed) refuse(401, 'Contraseña incorrecta')
}

/**
 * Returns the password, so callers can't go on with one that wasn't checked. Six characters are
 * enough, five are refused, and a missing one counts as too short.
 */
function checkNewPassword({ new_password, new_password_confirm }: Record<string, string>): string {
  if (!new_password || new_password.length < 6) {
    return refuse(400, 'La contraseña debe tener al menos 6 caracteres')
  }
  if (new_password !== new_password_confirm) return refuse(400, 'Las contraseñas no coinciden')
  return new_password
}

/**
 * The test for `tg_id` keeps users without Telegram out: otherwise the identifier "null" would
 * match the first of them. Any other method searches by name, e-mail or phone.
 */
function findForReset(world: World, { method, identifier }: Record<string, string>): StoredUser {
  const user =
    method === 'telegram'
      ? world.users.find(({ tg_id }) => tg_id && String(tg_id) === identifier)
      : findUser(world, String(identifier))
  return user ?? refuse(404, 'No encontramos una cuenta con esos datos')
}

/** Passwords: checking, setting, changing and recovering them, and the one-time codes for that. */
export function passwordRoutes(router: Router, backend: Backend): void {
  const { world } = backend

  router.post('/profile/:id/check-password', (req, res) => {
    const user = backend.userOf(req)
    if (user.id !== req.params.id) return refuse(403, 'No autorizado')
    checkPassword(user, req.body.password)
    // Remembers the time by user, each check replacing the one before. Linking a new phone number
    // is refused without such a check.
    world.passwordChecks.set(user.id, Date.now())
    res.json({ valid: true })
  })

  router.get('/auth/otp/channels', (req, res) => {
    res.json(channelsOf(backend.userOf(req)))
  })
  router.post('/auth/otp/request', (req, res) => {
    const user = backend.userOf(req)
    const channel = req.body.channel as 'telegram' | 'email'
    if (!channelsOf(user)[channel]) return refuse(400, 'No podemos enviarte códigos por ahí')
    world.sentCodes.add(codeKey(user, req.body.purpose))
    res.json({ expiresIn: CODE_SECONDS })
  })
  router.post('/auth/otp/verify', (req, res) => {
    const key = codeKey(backend.userOf(req), req.body.purpose)
    // A code stays valid until it is used: the first answer may be lost, or the step after it refused.
    const isGood = () => world.sentCodes.delete(key) || world.verifiedCodes.has(key)
    // The code is compared first, so a typing error doesn't use up the one that was sent. After a
    // right one, isGood takes it from `sentCodes`, and a repeated request still finds it in
    // `verifiedCodes`.
    if (req.body.code !== ONE_TIME_CODE || !isGood()) {
      return refuse(400, 'Código inválido o expirado')
    }
    world.verifiedCodes.add(key)
    res.json({ valid: true })
  })

  router.put('/auth/change-password', (req, res) => {
    const user = backend.userOf(req)
    const password = checkNewPassword(req.body)
    // An account without a password skips all of this, the code included.
    if (user.password !== null) {
      // The current password may be left out after it was forgotten: the code is enough.
      const typed = req.body.current_password
      if (typed && user.password !== typed) {
        return refuse(401, 'La contraseña actual es incorrecta')
      }
      const key = codeKey(user)
      if (!world.verifiedCodes.has(key)) {
        return refuse(403, 'Verifica tu identidad con un código', { requiresOtp: true })
      }
      // Others may know the old password if it was a temporary one.
      if (password === user.password) return refuse(400, 'Debe ser diferente a la actual')
      world.verifiedCodes.delete(key)
      tellOfWaitingWithdrawals(backend, user)
    }
    Object.assign(user, { password, must_change_password: false })
    // Ends the sessions on other devices, of which one may be stolen.
    endSessions(backend, user, backend.tokenOf(req))
    res.json({ success: true })
  })
  router.post('/auth/setup-first-password', (req, res) => {
    const { user_id, security_question, security_answer } = req.body
    const user = userIn(world, user_id)
    // An unknown user gives undefined, which isn't null either, and so gets the same refusal as an
    // account with a password.
    if (user?.password !== null) return refuse(409, 'Esta cuenta ya tiene contraseña')
    // An account that opens by SMS alone must not get its first password here, where a user id is
    // enough.
    if (opensBySms(user)) return refuseName()
    const password = checkNewPassword(req.body)
    if (!security_question || !security_answer) {
      return refuse(400, 'Escribe una pregunta de seguridad y su respuesta')
    }
    Object.assign(user, {
      password,
      security_question,
      security_answer,
      must_change_password: false,
    })
    res.json({ success: true, ...openSession(world, user) })
  })

  router.post('/auth/get-security-question', (req, res) => {
    const { security_question, security_answer } = findForReset(world, req.body)
    res.json({ security_question, has_security_answer: security_answer !== null })
  })
  router.post('/auth/reset-password-request', (req, res) => {
    const user = findForReset(world, req.body)
    const answer = String(req.body.security_answer).trim().toLowerCase()
    // The typed answer is trimmed and both sides are lower-cased, so " Canela " matches "canela".
    // With no stored answer the right side is undefined, which no text equals, so the reset is
    // refused.
    if (answer !== user.security_answer?.toLowerCase()) {
      return refuse(401, 'Respuesta de seguridad incorrecta')
    }
    Object.assign(user, { password: TEMPORARY_PASSWORD, must_change_password: true })
    res.json({ message: `Tu clave ahora es ${TEMPORARY_PASSWORD}`, username: user.username })
  })
}
