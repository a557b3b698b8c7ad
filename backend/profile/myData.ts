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
  /** By user id: when the bot will have linked the person who asked for a ticket. */
  botLinks: Map<string, number>
}

declare module '../server/world.ts' {
  interface World extends MyDataState {}
}

export const myDataState = (): MyDataState => ({ botLinks: new Map() })

/** As long as the code of an SMS takes, and some more. */
const PASSWORD_COUNTS_MS = 900_000
/** Stands in for the person's trip to Telegram. */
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

/** Who merely holds an open phone would come back by a way of their own, whatever the password is by then. */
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
  // The bot's work shows with the next read of the profile, so that no timer outlives its world.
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
    // Inside Telegram its own signature proves whose it is.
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

/** What people change about themselves. It must stand before the family that reads the profile. */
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
        // Whoever came in by the old one is there still.
        endSessions(backend, user, backend.tokenOf(req))
        // Whoever gets the old one next would get what a store's till has promised it, and read of the
        // goods that a field seller's client waits for.
        for (const known of [...world.storeCustomers, ...world.offlineClients]) {
          if (known.phone === user.phone) known.phone = phone
        }
      }
      // Whoever brings their order, waits for them or pays them back would call the old one. Staff may have
      // taken it down, and an hour that is paid at the till has ended as an order.
      for (const { customer_id, invoice } of world.orders) {
        const isTheirs = Boolean(user.phone) || customer_id === user.id
        if (isTheirs && invoice.customer?.phone === user.phone) {
          invoice.customer = { ...invoice.customer, phone }
        }
      }
      // A raffle's host would pay them back there.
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
      // A driver is only paid once their passenger confirms.
      const isAwaited = world.rides.some((ride) =>
        ride.driver_user_id === user.id
          ? !isDelivered(ride)
          : ride.kind === 'ride' && ride.requester_user_id === user.id && !isOver(ride.status),
      )
      if (isAwaited) {
        return refuse(409, 'Termina, confirma o cancela antes tus viajes en «Transporte»')
      }
      // A store whose only driver they were calls the others.
      user.roles = ['user']
      // Commissions sent there would be lost, also those of a store that they had left before.
      for (const { owedToSellers } of Object.values(world.storeAccounts)) {
        delete owedToSellers[user.id]
      }
      for (const job of world.staff) {
        if (!job.is_active || job.user_id !== user.id) continue
        job.is_active = false
        const store = storeIn(world, job.store_id)
        // By the name that its people know.
        tellOfLeaving(backend, store, job)
        // Nobody would read its orders, nor give back what was paid for them.
        if (staffIn(world, store.id).length === 0) store.subscription_status = 'inactive'
      }
      // The record stays, for the orders and movements that name it; no way leads into it.
      Object.assign(user, {
        username: `eliminado_${randomUUID().slice(0, 8)}`,
        display_name: 'Cuenta eliminada',
        nickname: undefined,
        email: undefined,
        phone: null,
        tg_id: null,
        // Fires sent there would be lost.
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
