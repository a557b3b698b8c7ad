import { randomInt } from 'node:crypto'
import { createServer, type Server } from 'node:http'
import { gzipSync } from 'node:zlib'
import express, {
  type Express,
  type NextFunction,
  type Request,
  type Response,
  type Router,
} from 'express'
import { Server as SocketServer, type Socket } from 'socket.io'
import type { WireId } from '@/core/wire'
import type { StaffRight } from '@/store/people/staffRights'
import { barePayload, isAgreed, serveBare } from './bareWire.ts'
import { Clock } from './clock.ts'
import { addUp } from './money.ts'
import { isAdmin } from './people.ts'
import { Refusal, refuse } from './refusal.ts'
import { keepSessionCookie } from './sessionCookie.ts'
import { employmentOf, storeIn } from './stores.ts'
import { firesHeld, Treasury } from './treasury.ts'
import { userIn } from './users.ts'
import { type StoredStore, type StoredUser, type World } from './world.ts'

export interface ReceivedCall {
  method: string
  path: string
  query: Record<string, unknown>
  body: any
  headers: Request['headers']
}

/** A failure that a test orders for the next matching calls. */
export interface Fault {
  /** "POST /api/economy/transfer"; a path may end early. */
  call: string
  status?: number
  body?: unknown
  headers?: Record<string, string>
  /** Every session is over as it arrives: ended earlier, another call of the page might notice first. */
  endsSessions?: boolean
  /** Holds the answer back, in ms. */
  delay?: number
  /** Does the work, but the answer gets lost on the way. */
  losesAnswer?: boolean
  /** The call gets lost on its way there: no work, no answer. */
  neverArrives?: boolean
  /** Every later call gets lost too, for so many ms; `Infinity`: until `restoreNetwork()`. */
  thenAwayFor?: number
  /** How many calls it meets; one without it. */
  times?: number
}

/** One family of calls: its routes under "/api" and what its sockets listen to. */
export interface Family {
  /** Its slice of the world, seeded. */
  state?: () => Partial<World>
  routes?: (router: Router, backend: Backend) => void
  /** Runs for each socket that connects. */
  socket?: (socket: Socket, user: StoredUser, backend: Backend) => void
}

const ALLOWED_HEADERS =
  'authorization, content-type, cache-control, pragma, x-client-rate-limited, x-app-version'

const IS_BARE = process.env.BARE === '1'

/** By default a phone without signal would look connected for 45 s, and lose its turn. */
export const PING_MS = 4000

/** All that most rules need of it: `placeAll` tries them on a copy of the world, where nobody hears of it. */
export type BackendCore = Pick<Backend, 'world' | 'emit'>

/** The stand-in for the application's real back end: one world, its calls and its events. */
export class Backend {
  readonly world: World
  readonly received: ReceivedCall[] = []
  /** Only tests look at them; a site that runs for days would hold every picture ever sent. */
  keepsCalls = false
  /** Each answer names its time, as any server's does. Where a test moves a page's clock on, time has passed for both. */
  tellsTime = true
  /** Serves only what was agreed, as a back end does that knows nothing of `wanted.ts`. */
  isBare = IS_BARE
  readonly app: Express = express()
  private faults: Fault[] = []
  private awayUntil = 0
  private io?: SocketServer

  /** `pongWithinMs`: a connection that takes longer to answer a ping counts as lost. */
  constructor(
    private readonly families: Family[],
    readonly pongWithinMs = PING_MS,
  ) {
    // First of all: the routes take it out of the back end at once.
    this.world = this.createWorld()
    const api = express.Router()
    api.use(express.json({ limit: '25mb' }), compressLongAnswers)
    api.use((req, res, next) => this.receive(req, res, next))
    api.use((req, res, next) => (this.isBare ? serveBare(req, res, next) : next()))
    api.use(keepSessionCookie(this))
    for (const family of this.families) family.routes?.(api, this)
    api.use((req) => refuse(404, `Ruta desconocida: ${req.method} ${req.path}`))
    api.use(answerRefusal)
    this.app.disable('x-powered-by').use('/api', allowOrigins, api)
  }

  /** Starts the world anew; whoever holds it sees the new one. */
  reset(): void {
    this.world.clock.cancelAll()
    Object.assign(this.world, this.createWorld())
    this.received.length = 0
    this.faults = []
    this.restoreNetwork()
    this.isBare = IS_BARE
    this.io?.disconnectSockets()
  }

  failNext(fault: Fault): void {
    this.faults.push({ times: 1, ...fault })
  }

  restoreNetwork(): void {
    this.awayUntil = 0
  }

  /** The calls of one kind that arrived: calls("POST /api/economy/transfer"). */
  calls(call: string): ReceivedCall[] {
    return this.received.filter(({ method, path }) => `${method} ${path}`.startsWith(call))
  }

  tokenOf = ({ headers }: Request): string | undefined =>
    headers.authorization?.replace(/^Bearer /, '')

  userOf(req: Request): StoredUser {
    const token = this.tokenOf(req)
    if (!token) return refuse(401, 'No token provided')
    return this.userByToken(token) ?? refuse(401, 'Invalid token')
  }

  /** The caller, when signed in; some answers only say more to them. */
  visitorOf(req: Request): StoredUser | undefined {
    return this.userByToken(this.tokenOf(req) ?? '')
  }

  adminOf(req: Request): StoredUser {
    const user = this.userOf(req)
    return isAdmin(user) ? user : refuse(403, 'Solo para administradores')
  }

  /** The platform's owner. */
  mavoOf(req: Request): StoredUser {
    const user = this.userOf(req)
    return user.roles.includes('mavo') ? user : refuse(403, 'Solo para el dueño de la plataforma')
  }

  storeOf(id: WireId): StoredStore {
    return storeIn(this.world, id)
  }

  /** The caller, who must work at the store, and with that right: `staffOf(req, id, hasPosAccess)`. */
  staffOf(req: Request, storeId: WireId, right?: StaffRight): StoredUser {
    const user = this.userOf(req)
    if (!this.worksAt(user, storeId)) return refuse(403, 'Solo para el personal de la tienda')
    return this.worksAt(user, storeId, right) ? user : refuse(403, 'No tienes permiso para esto')
  }

  /** For an address that names no store: the caller must have that right in one. */
  staffSomewhere(req: Request, right: StaffRight): StoredUser {
    const user = this.userOf(req)
    const hasRight = this.world.stores.some(({ id }) => this.worksAt(user, id, right))
    return hasRight ? user : refuse(403, 'No tienes permiso para esto')
  }

  /** The same question without a refusal. Administrators pass in every store. */
  worksAt(user: StoredUser | undefined, storeId: WireId, right: StaffRight = () => true): boolean {
    if (!user) return false
    const employment = employmentOf(this.world, user, storeId)
    return isAdmin(user) || (employment !== undefined && right(employment))
  }

  userByToken(token: string): StoredUser | undefined {
    return this.world.users.find(({ id }) => id === this.world.tokens.get(token))
  }

  /** Sends a live event to everybody in some rooms, once; `user:<id>` is each user's own. */
  emit(room: string | string[], event: string, payload: unknown): void {
    this.send(this.io?.to(room), event, payload)
  }

  /** For a stream whose newest event is all that counts: a line that is still busy misses some. */
  stream(room: string, event: string, payload: unknown): void {
    this.send(this.io?.to(room).volatile, event, payload)
  }

  emitToAll(event: string, payload: unknown): void {
    this.send(this.io, event, payload)
  }

  private send(to: Pick<SocketServer, 'emit'> | undefined, event: string, payload: unknown): void {
    if (!this.isBare) to?.emit(event, payload)
    else if (isAgreed(event)) to?.emit(event, barePayload(event, payload))
  }

  /** Cuts a user's live connections as a lost network does: their devices connect again. */
  dropConnections(userId: string): void {
    for (const socket of this.io?.sockets.sockets.values() ?? []) {
      if (socket.data.userId === userId) socket.conn.close()
    }
  }

  onlineNow(): number {
    return new Set([...(this.io?.sockets.sockets.values() ?? [])].map(({ data }) => data.userId))
      .size
  }

  /** Serves the calls and the live events on one port of this machine. */
  listen(port: number, server: Server = createServer(this.app)): Promise<Server> {
    // A busy machine can stand still for longer than a line is kept, and the next call would break.
    server.keepAliveTimeout = 0
    // The development server answers other sockets on the same port.
    this.io = new SocketServer(server, {
      cors: { origin: true },
      destroyUpgrade: false,
      pingInterval: PING_MS,
      pingTimeout: this.pongWithinMs,
      // A match in the arena would take all of a cheap phone's line, nearly always with the same.
      perMessageDeflate: { threshold: 2000 },
    })
    this.io.use((socket, next) => {
      const user = this.userByToken(String(socket.handshake.auth.token))
      socket.data.userId = user?.id
      next(user ? undefined : new Error('Invalid token'))
    })
    this.io.on('connection', (socket) => {
      const user = userIn(this.world, socket.data.userId)
      if (!user) return
      void socket.join(`user:${user.id}`)
      for (const family of this.families) family.socket?.(socket, user, this)
    })
    return new Promise((resolve, reject) => {
      server.once('error', reject)
      server.listen(port, '127.0.0.1', () => resolve(server))
    })
  }

  async close(): Promise<void> {
    await this.io?.close()
  }

  private createWorld(): World {
    const ground = {
      clock: new Clock(),
      chance: (below: number) => randomInt(below),
      treasury: new Treasury(),
    }
    const world: World = Object.assign(ground, ...this.families.map(({ state }) => state?.()))
    // What the seeded histories burned had been emitted as well.
    for (const { currency, type, amount } of world.movements) {
      if (currency === 'fires' && Number(amount) < 0)
        world.treasury.noteMovement(type, Number(amount))
    }
    world.treasury.emit(addUp([world.treasury.burned, ...Object.values(firesHeld(world))]))
    return world
  }

  private receive(req: Request, res: Response, next: NextFunction): void {
    if (Date.now() < this.awayUntil) return void breakOff(res)
    // Node's own would stay behind when `npm run try` moves the clock on.
    res.sendDate = false
    if (this.tellsTime) res.set('date', new Date().toUTCString())
    const { method, headers, body } = req
    const path = `/api${req.path}`
    if (this.keepsCalls) this.received.push({ method, path, query: req.query, body, headers })
    const { faults } = this
    const fault = faults.find(({ call }) => `${method} ${path}`.startsWith(call))
    if (!fault) return next()
    if (--fault.times! <= 0) faults.splice(faults.indexOf(fault), 1)
    if (fault.endsSessions) this.world.tokens.clear()
    if (fault.thenAwayFor) this.awayUntil = Date.now() + fault.thenAwayFor
    const proceed = () => {
      // The world was begun anew meanwhile, and nobody there has ordered this.
      const isLate = faults !== this.faults
      if (isLate || fault.neverArrives) return void breakOff(res)
      if (fault.losesAnswer) res.json = () => breakOff(res)
      if (fault.status) {
        res
          .status(fault.status)
          .set(fault.headers ?? {})
          .json(fault.body ?? {})
      } else next()
    }
    if (fault.delay) setTimeout(proceed, fault.delay)
    else proceed()
  }
}

/** A whole catalogue travels compressed, as from any real server. */
function compressLongAnswers(req: Request, res: Response, next: NextFunction): void {
  const sendPlain = res.json.bind(res)
  res.json = (body) => {
    const text = JSON.stringify(body) ?? ''
    if (text.length < 20_000 || !req.acceptsEncodings('gzip')) return sendPlain(body)
    return res.set('content-encoding', 'gzip').type('json').send(gzipSync(text))
  }
  next()
}

/** Lets an answer begin, or the browser would quietly send its call a second time. */
function breakOff(res: Response): Response {
  res.writeHead(200, { 'content-length': 1 }).flushHeaders()
  res.socket?.end()
  return res
}

function allowOrigins(req: Request, res: Response, next: NextFunction): void {
  if (req.headers.origin) {
    res.set({
      'access-control-allow-origin': req.headers.origin,
      'access-control-allow-credentials': 'true',
      'access-control-allow-headers': ALLOWED_HEADERS,
      'access-control-allow-methods': 'GET, POST, PUT, PATCH, DELETE',
      'access-control-expose-headers': 'date, retry-after',
      vary: 'origin',
    })
  }
  if (req.method === 'OPTIONS') res.status(204).end()
  else next()
}

// Express tells an error handler by its four parameters.
function answerRefusal(error: unknown, _req: Request, res: Response, _next: NextFunction): void {
  if (error instanceof Refusal) {
    res.status(error.status).json(error.body)
    return
  }
  console.error(error)
  res.status(500).json({ error: 'Error interno del servidor' })
}
