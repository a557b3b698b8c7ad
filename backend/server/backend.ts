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

/** A failure that a test sets for the next matching calls. */
export interface Fault {
  /** "POST /api/economy/transfer", or only the beginning of such an address. */
  call: string
  status?: number
  body?: unknown
  headers?: Record<string, string>
  /**
   * Ends all sessions when the call arrives. Ended earlier, another call of the page might be
   * refused first.
   */
  endsSessions?: boolean
  /** Holds the answer back, in ms. */
  delay?: number
  /** Does the work, but the answer gets lost on the way. */
  losesAnswer?: boolean
  /** The call is lost on its way: no work is done, and there is no answer. */
  neverArrives?: boolean
  /** All later calls are lost too, for so many ms; with `Infinity`, until `restoreNetwork()`. */
  thenAwayFor?: number
  /** How many calls fail; one by default. */
  times?: number
}

/** One family of calls: its routes under "/api" and what its sockets listen to. */
export interface Family {
  /** The part of the world that its calls use, with its first records. */
  state?: () => Partial<World>
  routes?: (router: Router, backend: Backend) => void
  /** Runs for each socket that connects. */
  socket?: (socket: Socket, user: StoredUser, backend: Backend) => void
}

const ALLOWED_HEADERS =
  'authorization, content-type, cache-control, pragma, x-client-rate-limited, x-app-version'

const IS_BARE = process.env.BARE === '1'

/**
 * How often live connections are checked. By default, a phone without signal would count as
 * connected for 45 s.
 */
export const PING_MS = 4000

/** The part of the back end that most rules need. `placeAll` gives them a copy of the world without events. */
export type BackendCore = Pick<Backend, 'world' | 'emit'>

/** The stand-in for the application's real back end: it holds the world, and serves calls and live events. */
export class Backend {
  readonly world: World
  readonly received: ReceivedCall[] = []
  /**
   * Whether arrived calls are kept. Only tests read them, and a site that runs for days would fill
   * up with pictures.
   */
  keepsCalls = false
  /** Whether answers carry the server's time. Tests that move only the page's clock turn it off. */
  tellsTime = true
  /** Serves only the fields and events that were agreed on, without those that `wanted.ts` adds. */
  isBare = IS_BARE
  readonly app: Express = express()
  private faults: Fault[] = []
  private awayUntil = 0
  private io?: SocketServer

  /** `pongWithinMs`: a connection that answers a ping more slowly than this counts as lost. */
  constructor(
    private readonly families: Family[],
    readonly pongWithinMs = PING_MS,
  ) {
    // Comes first, as the routes read the world when they are made.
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

  /** Starts the world anew, in the same object, so that all who hold it see the new one. */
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

  /** The caller, if signed in: for answers that are open to visitors, but tell users more. */
  visitorOf(req: Request): StoredUser | undefined {
    return this.userByToken(this.tokenOf(req) ?? '')
  }

  adminOf(req: Request): StoredUser {
    const user = this.userOf(req)
    return isAdmin(user) ? user : refuse(403, 'Solo para administradores')
  }

  /** The caller, who must be the platform's owner. */
  mavoOf(req: Request): StoredUser {
    const user = this.userOf(req)
    return user.roles.includes('mavo') ? user : refuse(403, 'Solo para el dueño de la plataforma')
  }

  storeOf(id: WireId): StoredStore {
    return storeIn(this.world, id)
  }

  /** The caller, who must work at the store and have the given right: `staffOf(req, id, hasPosAccess)`. */
  staffOf(req: Request, storeId: WireId, right?: StaffRight): StoredUser {
    const user = this.userOf(req)
    if (!this.worksAt(user, storeId)) return refuse(403, 'Solo para el personal de la tienda')
    return this.worksAt(user, storeId, right) ? user : refuse(403, 'No tienes permiso para esto')
  }

  /** The caller, who must have the given right in any store: for addresses that name none. */
  staffSomewhere(req: Request, right: StaffRight): StoredUser {
    const user = this.userOf(req)
    const hasRight = this.world.stores.some(({ id }) => this.worksAt(user, id, right))
    return hasRight ? user : refuse(403, 'No tienes permiso para esto')
  }

  /** Whether a user works at the store and has the given right. Administrators do in every store. */
  worksAt(user: StoredUser | undefined, storeId: WireId, right: StaffRight = () => true): boolean {
    if (!user) return false
    const employment = employmentOf(this.world, user, storeId)
    return isAdmin(user) || (employment !== undefined && right(employment))
  }

  userByToken(token: string): StoredUser | undefined {
    return this.world.users.find(({ id }) => id === this.world.tokens.get(token))
  }

  /** Sends a live event once to each person in the given rooms. `user:<id>` is a user's own room. */
  emit(room: string | string[], event: string, payload: unknown): void {
    this.send(this.io?.to(room), event, payload)
  }

  /** Sends an event of which only the newest counts: a slow connection skips some. */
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

  /** Cuts a user's live connections as a lost network does: their devices then connect again. */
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
    // Calls keep their connection however long a busy machine stands still; a closed one would make
    // the next call fail.
    server.keepAliveTimeout = 0
    // The development server answers other sockets on the same port.
    this.io = new SocketServer(server, {
      cors: { origin: true },
      destroyUpgrade: false,
      pingInterval: PING_MS,
      pingTimeout: this.pongWithinMs,
      // The events of an arena match repeat nearly everything: compressed, they leave room on a
      // phone's slow connection.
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
    // Fires that the seeded histories burned must have been emitted before.
    for (const { currency, type, amount } of world.movements) {
      if (currency === 'fires' && Number(amount) < 0)
        world.treasury.noteMovement(type, Number(amount))
    }
    world.treasury.emit(addUp([world.treasury.burned, ...Object.values(firesHeld(world))]))
    return world
  }

  private receive(req: Request, res: Response, next: NextFunction): void {
    if (Date.now() < this.awayUntil) return void breakOff(res)
    // Node's own date header doesn't follow when `npm run try` moves the clock.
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
      // The failure belongs to the world before a reset.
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

/** Compresses long answers, as a real server does. */
function compressLongAnswers(req: Request, res: Response, next: NextFunction): void {
  const sendPlain = res.json.bind(res)
  res.json = (body) => {
    const text = JSON.stringify(body) ?? ''
    if (text.length < 20_000 || !req.acceptsEncodings('gzip')) return sendPlain(body)
    return res.set('content-encoding', 'gzip').type('json').send(gzipSync(text))
  }
  next()
}

/** Breaks a connection after the answer's head: before it, the browser would quietly send the call again. */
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

// Express knows an error handler by its four parameters.
function answerRefusal(error: unknown, _req: Request, res: Response, _next: NextFunction): void {
  if (error instanceof Refusal) {
    res.status(error.status).json(error.body)
    return
  }
  console.error(error)
  res.status(500).json({ error: 'Error interno del servidor' })
}
