import { randomInt, randomUUID } from 'node:crypto'
import type { Router } from 'express'
import type { IdentifierCheck } from '@/accounts/records'
import { normalizeVenezuelanPhone } from '@/core/phones'
import type { SignInAnswer } from '@/core/session/user'
import type { Backend } from '../server/backend.ts'
import { walletOf } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { rolesOnPlatform } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import { type Invitation, joinThroughInvitation } from '../wallet/promoter.ts'

/** The one-time code that is always "sent", by SMS or e-mail. */
export const ONE_TIME_CODE = '123456'

/** A user with the fields that answers may show. */
export function publicUser(world: World, user: StoredUser) {
  const { password, security_answer, has_google, ...fields } = user
  return {
    ...fields,
    roles: rolesOnPlatform(world, user),
    has_security_answer: security_answer !== null,
  }
}

/** "0414-555.01.00" as "+584145550100"; null if it isn't a Venezuelan mobile number. */
export function phoneNumber(text: string): string | null {
  const phone = normalizeVenezuelanPhone(text)
  return /^\+584\d{9}$/.test(phone) ? phone : null
}

export const isEmail = (text: string) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)

export function findUser({ users }: World, identifier: string): StoredUser | undefined {
  const text = identifier.trim().toLowerCase().replace(/^@/, '')
  const phone = phoneNumber(text)
  return users.find(
    (user) =>
      user.username.toLowerCase() === text ||
      user.email === text ||
      (phone && user.phone === phone),
  )
}

/**
 * Whether an account opens only with a code by SMS: it has neither password nor any other way to
 * sign in than its phone. By its name alone, anybody could take it over.
 */
export const opensBySms = ({ password, phone, email, tg_id }: StoredUser) =>
  password === null && Boolean(phone) && !email && !tg_id
export const refuseName = () => refuse(401, 'Entra con tu teléfono y un código por SMS')

/** Adds a user, and records who has invited them. */
function addUser(
  world: World,
  fields: Partial<StoredUser> & { username: string },
  invitation: Invitation,
): StoredUser {
  const id = randomUUID()
  const user: StoredUser = {
    id,
    display_name: fields.username,
    roles: ['user'],
    created_at: new Date().toISOString(),
    wallet_id: walletOf(id),
    wallet_address: walletOf(id),
    my_referrer_code: fields.username,
    password: null,
    security_question: null,
    security_answer: null,
    has_google: false,
    kyc_level: 0,
    coins_balance: 0,
    fires_balance: 0,
    ...fields,
  }
  world.users.push(user)
  joinThroughInvitation(world, invitation, user)
  return user
}

export function openSession(world: World, user: StoredUser): SignInAnswer {
  const token = randomUUID()
  world.tokens.set(token, user.id)
  return { token, user: publicUser(world, user) }
}

/**
 * Signs a user out on all devices, or on all except the one with the `kept` token. Live connections
 * end as well: even a locked phone would go on showing customers' messages.
 */
export function endSessions(backend: Backend, { id }: StoredUser, kept?: string): void {
  const { world } = backend
  const { tokens } = world
  for (const [token, owner] of tokens) if (owner === id && token !== kept) tokens.delete(token)
  world.pushDevices = world.pushDevices.filter(
    ({ user_id, token }) => user_id !== id || token === kept,
  )
  backend.dropConnections(id)
}

function checkRegistration(world: World, { username, email, password }: Record<string, string>) {
  if (!username || !email || !password) return refuse(400, 'Todos los campos son requeridos')
  if (username.length < 3 || username.length > 20) {
    return refuse(400, 'El usuario debe tener entre 3 y 20 caracteres')
  }
  if (!/^\w+$/.test(username)) {
    return refuse(400, 'El usuario solo puede contener letras, números y guiones bajos')
  }
  if (!isEmail(email)) return refuse(400, 'Formato de email inválido')
  if (password.length < 6) {
    return refuse(400, 'La contraseña debe tener al menos 6 caracteres')
  }
  if (findUser(world, email)) return refuse(409, 'Este correo ya está registrado')
  if (findUser(world, username)) return refuse(409, 'Este usuario ya está registrado')
}

/** All ways to sign in: password, Telegram, code by SMS, Google, or a new account. */
export function signInRoutes(router: Router, backend: Backend): void {
  const { world } = backend

  router.post('/auth/check-identifier', (req, res) => {
    const identifier = String(req.body.identifier)
    const user = findUser(world, identifier)
    const phoneFormat = phoneNumber(identifier)
    const hasOtherWay = user?.has_google || (phoneFormat && user && opensBySms(user))
    res.json({
      exists: user !== undefined,
      // Without a password and any other way to sign in, the password form is where the first one is set.
      hasPassword: user !== undefined && (user.password !== null || !hasOtherWay),
      hasGoogle: user?.has_google ?? false,
      suggestedMethod: phoneFormat ? 'otp_phone' : 'password',
      phoneFormat,
    } satisfies IdentifierCheck)
  })
  router.post('/auth/login-email', (req, res) => {
    const user = findUser(world, String(req.body.email))
    if (user && opensBySms(user)) return refuseName()
    if (user?.password === null) {
      return refuse(403, 'Configura una contraseña para continuar', {
        code: 'NEEDS_PASSWORD_SETUP',
        needs_password_setup: true,
        user_id: user.id,
        username: user.username,
        has_security_answer: user.security_answer !== null,
      })
    }
    if (!user || user.password !== req.body.password) return refuse(401, 'Credenciales inválidas')
    res.json(openSession(world, user))
  })
  router.post('/auth/login-telegram', (req, res) => {
    // The real back end also has to check Telegram's signature, with the bot's secret.
    const signed = new URLSearchParams(String(req.body.initData)).get('user')
    const { id, username } = JSON.parse(signed ?? '{}')
    if (!id) return refuse(401, 'Datos de Telegram inválidos')
    const user =
      world.users.find(({ tg_id }) => String(tg_id) === String(id)) ??
      addUser(world, { username: username ?? `tg${id}`, tg_id: id }, req.body)
    res.json(openSession(world, user))
  })
  router.post('/auth/register', (req, res) => {
    checkRegistration(world, req.body)
    const { username, email, password } = req.body
    const user = addUser(world, { username, email: email.toLowerCase(), password }, req.body)
    res.json({ ...openSession(world, user), message: `¡Bienvenido, ${username}!` })
  })
  router.post('/auth/logout', (req, res) => {
    backend.userOf(req)
    world.tokens.delete(String(req.headers.authorization).replace('Bearer ', ''))
    res.json({ success: true })
  })

  router.post('/auth/otp/phone/request', (req, res) => {
    const phone = phoneNumber(String(req.body.phone))
    if (!phone) return refuse(400, 'Número de teléfono inválido')
    world.sentCodes.add(phone)
    res.json({ success: true })
  })
  router.post('/auth/otp/phone/verify-login', (req, res) => {
    const phone = phoneNumber(String(req.body.phone)) ?? ''
    if (req.body.code !== ONE_TIME_CODE || !world.sentCodes.delete(phone)) {
      return refuse(400, 'Código inválido o expirado')
    }
    // User names are public, so this one isn't made from the phone.
    const username = `u${randomInt(1e8, 1e9)}`
    const user =
      findUser(world, phone) ??
      addUser(world, { username, phone, is_phone_verified: true }, req.body)
    const isGoogleOnly = user.has_google && user.password === null
    res.json(isGoogleOnly ? { requiresGoogleLink: true } : openSession(world, user))
  })

  router.get('/auth/google/config', (_req, res) => {
    res.json({ enabled: true, clientId: 'local' })
  })
  router.get('/auth/google/url', (req, res) => {
    const next = encodeURIComponent(req.query.next as string)
    res.json({ url: `${req.protocol}://${req.get('host')}/api/auth/google/consent?next=${next}` })
  })
  /** Stands in for Google's page: the user linked to Google agrees at once. */
  router.get('/auth/google/consent', (req, res) => {
    const person = world.users.find(({ has_google }) => has_google)!
    const { token, user } = openSession(world, person)
    const answer = new URLSearchParams({
      google_callback: '1',
      google_token: token,
      google_user: Buffer.from(JSON.stringify(user)).toString('base64url'),
      next: req.query.next as string,
    })
    res.redirect(`/login?${answer}`)
  })
}
