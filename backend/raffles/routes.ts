/*
 * Connects the raffles to HTTP and sockets: a handler finds the user and the raffle of a call,
 * checks rights, and hands over to the functions that sell, decide, draw or cancel, while the view
 * functions shape most answers. Refusals are thrown, so the lines after a check run only if it
 * passed. The handlers and the timer work on the same raffles in `world`, which are changed in
 * place. Sales and new payment details reach open screens through the raffle's socket room, which
 * clients enter with the join events.
 */
import { type Request, Router } from 'express'
import type { Raffle, RaffleCreateRequest, RaffleSettings } from '@/raffles/records'
import type { Family } from '../server/backend.ts'
import { refuse } from '../server/refusal.ts'
import { createRaffle } from './creation.ts'
import { cancel, draw, keepTime } from './ending.ts'
import { listRaffles, takesPart } from './list.ts'
import { tellOfOtherRaffles } from './newAccount.ts'
import { type Claim, decide, purchase, release, reserve } from './sales.ts'
import { rafflesState } from './seed.ts'
import { raffleIn, refuseWith, roomOf, tellRoom, ticketsOf } from './state.ts'
import {
  detailOf,
  listItemOf,
  mayManage,
  numbersHeldBy,
  numbersOf,
  participantsOf,
  publicViewOf,
  raffleView,
  statsOf,
} from './views.ts'

/**
 * A request with typed path parameters: `code` is there in any case, and About<'idx'> adds `idx`.
 * The default `never` adds nothing.
 */
type About<Name extends string = never> = Request<Record<'code' | Name, string>>

const CLOCK_TICK_MS = 500

export const raffles: Family = {
  state: rafflesState,
  // Also starts the timer, so a second call for the same backend would run keepTime twice per
  // tick. As the timer is unref'd, it doesn't keep the process alive by itself.
  routes(api, backend) {
    const { world } = backend
    const router = Router()
    api.use('/raffles/v2', router)
    setInterval(() => keepTime(backend), CLOCK_TICK_MS).unref()

    const raffleOf = (req: About) => raffleIn(world, req.params.code)
    const hostedBy = (req: About) => {
      const [user, raffle] = [backend.userOf(req), raffleOf(req)]
      return user.id === raffle.hostId ? raffle : refuseWith(403, 'Solo para el organizador')
    }
    // mayManage already covers the host, so whoever falls through to hostedBy is refused there
    // with its 403.
    const managedBy = (req: About) =>
      mayManage(raffleOf(req), backend.userOf(req)) ? raffleOf(req) : hostedBy(req)
    // The path gives text, so the number is checked here before the sales code uses it as a key.
    // With a range of 100, "1" and "100" pass, while "0", "101", "2.5" and "abc" get a 400. An
    // unknown raffle is refused earlier, with a 404.
    const claimOf = (req: About<'idx'>): Claim => {
      const [user, raffle, idx] = [backend.userOf(req), raffleOf(req), Number(req.params.idx)]
      const exists = Number.isInteger(idx) && idx >= 1 && idx <= raffle.numbersRange
      if (!exists) refuseWith(400, `El número ${req.params.idx} no existe en esta rifa`)
      return { backend, raffle, user, idx }
    }
    // Sorts by text, which is also the order in time as long as `createdAt` is an ISO string in
    // UTC. The list is newly built, so the order in `world` stays.
    const newestFirst = (req: Request) => {
      const user = backend.userOf(req)
      return world.raffles
        .map((raffle) => listItemOf(raffle, user))
        .toSorted((one, other) => other.createdAt.localeCompare(one.createdAt))
    }

    router.get('/', (req, res) => {
      res.json(listRaffles(world, req.query, backend.visitorOf(req)))
    })
    router.post('/', (req, res) => {
      const raffle = createRaffle(world, backend.userOf(req), req.body as RaffleCreateRequest)
      res.status(201).json({ raffle: raffleView(raffle, { showsAccount: true }) })
    })
    router.get('/user/my-raffles', (req, res) => {
      const { id } = backend.userOf(req)
      res.json({ raffles: newestFirst(req).filter(({ hostId }) => hostId === id) })
    })
    router.get('/user/participated-raffles', (req, res) => {
      res.json({ raffles: newestFirst(req).filter(takesPart) })
    })

    // Both /settings routes have to stand before their /:code counterparts, or "settings" would be
    // read as a raffle code.
    router.get('/settings', (_req, res) => {
      res.json({ data: world.raffleSettings })
    })
    router.patch('/settings', (req, res) => {
      backend.mavoOf(req)
      // Both costs must be sent, although this is a PATCH: a missing one is undefined and fails
      // the number check. Other fields of the body are dropped, and 0 is allowed.
      const { prizeModeCostFires, companyModeCostFires } = req.body as RaffleSettings
      const costs = { prizeModeCostFires, companyModeCostFires }
      if (!Object.values(costs).every((cost) => typeof cost === 'number' && cost >= 0)) {
        return refuse(400, 'Los costos deben ser números desde 0')
      }
      world.raffleSettings = costs
      res.json({ data: costs })
    })

    router.get('/public/:code', (req, res) => {
      res.json(publicViewOf(world, raffleOf(req)))
    })
    router.get('/:code', (req, res) => {
      res.json(detailOf(world, raffleOf(req), backend.visitorOf(req)))
    })
    router.patch('/:code', (req, res) => {
      const raffle = hostedBy(req)
      // Nothing else in the body is read, so a host can't change the price or the range this way.
      const bankingInfo = (req.body as Partial<Raffle>).prizeMeta?.bankingInfo
      if (!raffle.prizeMeta || !bankingInfo) {
        return refuseWith(400, 'Solo se pueden cambiar los datos de pago de una rifa con premio')
      }
      // Kept before the next line replaces the account, as tellOfOtherRaffles needs the old one.
      // The new account replaces the old one whole: fields that weren't sent are gone, not merged.
      const before = raffle.prizeMeta.bankingInfo ?? {}
      raffle.prizeMeta = { ...raffle.prizeMeta, bankingInfo }
      // Buyers who are about to pay get the new account at once.
      tellRoom(backend, raffle, 'raffle:state_update', { numbers: numbersOf(world, raffle) })
      res.json(raffleView(raffle, { showsAccount: true }))
      tellOfOtherRaffles(backend, raffle, before)
    })
    router.delete('/:code', (req, res) => {
      const raffle = managedBy(req)
      // An administrator who hosts the raffle counts as the host in this text.
      const who = backend.userOf(req).id === raffle.hostId ? 'el organizador' : 'un administrador'
      cancel(backend, raffle, `La canceló ${who}.`)
      res.json({ success: true })
    })

    router.get('/:code/numbers', (req, res) => {
      res.json({ numbers: numbersOf(world, raffleOf(req)) })
    })
    router.get('/:code/my-numbers', (req, res) => {
      res.json({ numbers: numbersHeldBy(raffleOf(req), backend.userOf(req)) })
    })
    router.post('/:code/numbers/:idx/reserve', (req, res) => {
      reserve(claimOf(req))
      res.json({ success: true })
    })
    router.post('/:code/numbers/:idx/release', (req, res) => {
      release(claimOf(req))
      res.json({ success: true })
    })
    // A call without a body counts as an empty form. That is enough for a raffle for Fires or
    // Coins, where the form isn't checked; a prize raffle refuses it in checkBuyer.
    router.post('/:code/numbers/:idx/purchase', (req, res) => {
      res.json({ success: true, state: purchase(claimOf(req), req.body ?? {}) })
    })

    router.get('/:code/participants', (req, res) => {
      res.json(participantsOf(world, raffleOf(req), backend.visitorOf(req)))
    })
    for (const [verb, status] of [
      ['approve', 'approved'],
      ['reject', 'rejected'],
    ] as const) {
      // The search stays within this raffle, so the id of another raffle's request gives a 404.
      // Without a reason in the body, `decide` fills in its default.
      router.post(`/:code/requests/:id/${verb}`, (req: About<'id'>, res) => {
        const raffle = managedBy(req)
        const asked = raffle.requests.find(({ requestId }) => requestId === req.params.id)
        if (!asked) return refuseWith(404, 'Solicitud no encontrada')
        decide(backend, raffle, asked, status, backend.userOf(req), req.body?.reason)
        res.json({ success: true })
      })
    }

    // Stricter than deciding requests: an administrator who isn't the host can't draw here.
    router.post('/:code/draw-winner', (req, res) => {
      const raffle = hostedBy(req)
      if (raffle.drawMode !== 'manual') refuseWith(409, 'Esta rifa se sortea sola')
      res.json({ success: true, winner: { number: draw(backend, raffle).winningNumber } })
    })
    router.post('/:code/finish-debug', (req, res) => {
      backend.adminOf(req)
      const raffle = raffleOf(req)
      // Requested numbers don't count as sold: with 99 sold and 1 requested out of 100, the draw
      // is refused.
      const isSoldOut = ticketsOf(raffle, 'sold').length === raffle.numbersRange
      if (!isSoldOut) refuseWith(409, 'Aún quedan números por vender')
      draw(backend, raffle)
      res.json({ success: true })
    })
  },

  // The room has two ways to join, which lead to the same channel, so that each event arrives once.
  socket(socket, _user, { world }) {
    socket.on('raffle:join_room', (room) => void socket.join(roomOf(room?.code)))
    socket.on('raffle:leave_room', (room) => void socket.leave(roomOf(room?.code)))
    socket.on('raffle:leave', (room) => void socket.leave(roomOf(room?.raffleCode)))
    socket.on('raffle:join', (room) => {
      const raffle = world.raffles.find(({ code }) => code === room?.raffleCode)
      if (!raffle) return
      void socket.join(roomOf(raffle.code))
      socket.emit('raffle:state_update', { raffle: statsOf(raffle) })
    })
  },
}
