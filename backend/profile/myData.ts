import { randomInt, randomUUID } from 'node:crypto'
import type { Request, Router } from 'express'
import type {
  NicknameCheck,
  ProfileForm,
  SecurityAnswerChange,
  TelegramLinkTicket,
} from '@/profile/myDataRecords'
import { isOver } from '@/transport/statuses'
import type { PayoutData } from '@/wallet/payoutQueries'
import { checkPassword } from '../accounts/passwords.ts'
import { endSessions, findUser, isEmail, ONE_TIME_CODE, phoneNumber } from '../accounts/signIn.ts'
import { closeGarageSale } from '../market/garageSales.ts'
import type { Backend, Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { staffIn, storeIn } from '../server/stores.ts'
import type { StoredUser, World } from '../server/world.ts'
import { tellOfLeaving } from '../store/tellOwners.ts'
import { isDelivered } from '../transport/state.ts'

export interface MyDataState {
  /** When the Telegram bot links each user who has asked for it, by user id. */
  botLinks: Map<string, number>
}

declare module '../server/world.ts' {
  interface World extends MyDataState {}
}

export const myDataState = (): MyDataState => ({ botLinks: new Map() })

/** A confirmed password counts for this long: enough to wait for an SMS. */
const PASSWORD_COUNTS_MS = 900_000
/** The time that a user would need in Telegram. */
const BOT_TAKES_MS = 5000

function ownerOf(backend: Backend, req: Request): StoredUser {
  const user = backend.userOf(req)
  return user.id === req.params.id ? user : refuse(403, 'Solo puedes cambiar tus propios datos')
}

function nicknameProblem({ users }: World, user: StoredUser, nickname: string) {
  const wanted = nickname.trim().toLowerCase()
  const isTaken = users.some((other) => other !== user && other.nickname?.toLowerCase() === wanted)
  return wanted && isTaken ? 'Este alias ya está en uso' : undefined
}

const hasConfirmed = (world: World, { id }: StoredUser) =>
  Date.now() - (world.passwordChecks.get(id) ?? 0) <= PASSWORD_COUNTS_MS

/** Refuses a new way to sign in without the password: an unlocked phone alone must not be enough. */
function checkNewWay(world: World, user: StoredUser): void {
  if (user.password !== null && !hasConfirmed(world, user)) {
    refuse(403, 'Confirma tu contraseña para cambiar cómo se entra a tu cuenta')
  }
}

function checkNewEmail(world: World, user: StoredUser, email: string): void {
  if (!hasConfirmed(world, user)) refuse(403, 'Confirma tu contraseña para cambiar tu email')
  if (email && !isEmail(email)) refuse(400, 'Formato de email inválido')
  if (email && findUser(world, email)) refuse(409, 'Este correo ya está registrado')
}

function telegramRoutes(router: Router, backend: Backend): void {
  const { world } = backend

  router.post('/profile/:id/link-telegram', (req, res) => {
    const user = ownerOf(backend, req)
    checkNewWay(world, user)
    world.botLinks.set(user.id, Date.now() + BOT_TAKES_MS)
    const linkToken = randomUUID().replaceAll('-', '')
    const telegramUrl = `https://telegram.example/tarvoqor_bot?start=${linkToken}`
    res.json({ linkToken, telegramUrl } satisfies TelegramLinkTicket)
  })
  // The link is made when the profile is next read: a timer could outlast its world.
  router.get('/profile/:id', (req, _res, next) => {
    const user = backend.visitorOf(req)
    if (user && Date.now() >= (world.botLinks.get(user.id) ?? Infinity)) {
      world.botLinks.delete(user.id)
      user.tg_id ??= randomInt(1e9, 1e10)
    }
    next()
  })
  router.post('/profile/:id/link-telegram-manual', (req, res) => {
    const user = ownerOf(backend, req)
    const id = Number(req.body.tg_id)
    if (!Number.isSafeInteger(id) || id <= 0) return refuse(400, 'ID de Telegram inválido')
    // Inside Telegram, its signature proves the account's owner.
    if (!req.body.initData) checkNewWay(world, user)
    if (world.users.some((other) => other !== user && Number(other.tg_id) === id)) {
      return refuse(
        409,
        'Ese Telegram ya está vinculado a otra cuenta. Si también es tuya, abre TarvoQOR dentro de Telegram, entra en esta y toca «Vincular Telegram» en «Mis Datos».',
      )
    }
    world.botLinks.delete(user.id)
    user.tg_id = id
    res.json({ success: true })
  })
  router.post('/profile/:id/unlink-telegram', (req, res) => {
    const user = ownerOf(backend, req)
    user.tg_id = null
    endSessions(backend, user, backend.tokenOf(req))
    res.json({ success: true })
  })
}

/** The changes that users make to their own data. Must stand before the family that reads the profile. */
export const myData: Family = {
  state: myDataState,
  routes(router, backend) {
    const { world } = backend
    telegramRoutes(router, backend)

    router.get('/profile/check-nickname/:nickname', (req, res) => {
      const reason = nicknameProblem(world, backend.userOf(req), req.params.nickname)
      res.json({ available: !reason, reason } satisfies NicknameCheck)
    })
    router.put('/profile/:id/update-profile', (req, res) => {
      const user = ownerOf(backend, req)
      const { display_name, nickname, bio, email: typed } = req.body as ProfileForm
      const problem = nicknameProblem(world, user, nickname)
      if (problem) return refuse(409, problem)
      const email = typed.trim().toLowerCase()
      if (email !== (user.email ?? '')) checkNewEmail(world, user, email)
      Object.assign(user, { display_name, nickname: nickname.trim(), bio })
      user.email = email || undefined
      res.json({ success: true })
    })

    router.post('/auth/otp/phone/verify', (req, res) => {
      const user = backend.userOf(req)
      const phone = phoneNumber(String(req.body.phone)) ?? ''
      if (phone !== user.phone) checkNewWay(world, user)
      if (req.body.code !== ONE_TIME_CODE || !world.sentCodes.delete(phone)) {
        return refuse(400, 'Código inválido o expirado')
      }
      if ((findUser(world, phone) ?? user) !== user) {
        return refuse(
          409,
          'Ese número ya está vinculado a otra cuenta. Si también es tuya, entra en ella con un código por SMS, pasa sus Fuegos a esta y elimínala en «Mis Datos».',
        )
      }
      if (user.phone && user.phone !== phone) {
        // Ends the sessions on other devices, which may have been opened by the old phone.
        endSessions(backend, user, backend.tokenOf(req))
        // The old number may get a new owner, who must not inherit its discounts or read of a
        // client's orders.
        for (const known of [...world.storeCustomers, ...world.offlineClients]) {
          if (known.phone === user.phone) known.phone = phone
        }
      }
      // Their orders get the new number, for the people who deliver, expect or refund them. That
      // includes orders taken down by staff, and finished ones with an appointment still to come.
      for (const { customer_id, invoice } of world.orders) {
        const isTheirs = Boolean(user.phone) || customer_id === user.id
        if (isTheirs && invoice.customer?.phone === user.phone) {
          invoice.customer = { ...invoice.customer, phone }
        }
      }
      // A raffle's host repays buyers at this number.
      for (const { userId, form } of world.raffles.flatMap(({ requests }) => requests)) {
        if (userId === user.id && form.buyerPhone === user.phone) form.buyerPhone = phone
      }
      Object.assign(user, { phone, is_phone_verified: true })
      res.json({ success: true })
    })
    router.post('/auth/update-security-answer', (req, res) => {
      const user = backend.userOf(req)
      const change = req.body as SecurityAnswerChange
      checkPassword(user, change.current_password)
      const { length } = change.new_security_answer
      if (length < 3 || length > 255) {
        return refuse(400, 'La respuesta debe tener entre 3 y 255 caracteres')
      }
      user.security_answer = change.new_security_answer
      user.security_question = change.new_security_question ?? user.security_question
      res.json({ success: true })
    })

    router.put('/profile/:id/payout-data', (req, res) => {
      const user = ownerOf(backend, req)
      if (!world.verifiedCodes.delete(`${user.id}:payout_data_update`)) {
        return refuse(403, 'Verifica tu identidad con un código', { requiresOtp: true })
      }
      world.payoutData.set(user.id, req.body as PayoutData)
      res.json({ success: true })
    })

    router.delete('/profile/:id/delete-account', (req, res) => {
      const user = ownerOf(backend, req)
      if (req.body?.confirmation !== 'ELIMINAR') return refuse(400, 'Falta la confirmación')
      // A driver is paid only when the passenger confirms.
      const isAwaited = world.rides.some((ride) =>
        ride.driver_user_id === user.id
          ? !isDelivered(ride)
          : ride.kind === 'ride' && ride.requester_user_id === user.id && !isOver(ride.status),
      )
      if (isAwaited) {
        return refuse(409, 'Termina, confirma o cancela antes tus viajes en «Transporte»')
      }
      // If they were a store's only chosen driver, its orders are now offered to all others.
      user.roles = ['user']
      // Commissions can no longer be paid to them, also those of former stores.
      for (const { owedToSellers } of Object.values(world.storeAccounts)) {
        delete owedToSellers[user.id]
      }
      for (const job of world.staff) {
        if (!job.is_active || job.user_id !== user.id) continue
        job.is_active = false
        const store = storeIn(world, job.store_id)
        // Told before the account loses its name.
        tellOfLeaving(backend, store, job)
        // Without staff, nobody reads a store's orders or refunds them.
        if (staffIn(world, store.id).length === 0) store.subscription_status = 'inactive'
      }
      // The record stays for the orders and movements that name it, but nobody can sign in to it.
      Object.assign(user, {
        username: `eliminado_${randomUUID().slice(0, 8)}`,
        display_name: 'Cuenta eliminada',
        nickname: undefined,
        email: undefined,
        phone: null,
        tg_id: null,
        // The wallet can no longer receive Fires.
        wallet_address: undefined,
        password: randomUUID(),
        security_answer: null,
        has_google: false,
      } satisfies Partial<StoredUser>)
      world.payoutData.delete(user.id)
      closeGarageSale(world, user)
      res.json({ success: true })
      endSessions(backend, user)
    })
  },
}
