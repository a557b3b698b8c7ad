import { HttpFailure } from '@/core/net/failures'
import { toNumber } from '@/core/numbers'
import { pause } from '@/core/pause'
import type { OrderStatus } from '@/store/orders/orderRecords'

export interface StatusRequest {
  orderId: string
  status: OrderStatus
  /** The status that the order had when its card was moved. */
  from: OrderStatus
}

export interface QueueHost {
  send: (request: StatusRequest) => Promise<unknown>
  onMoved: (request: StatusRequest) => void
  onRateLimited: (seconds: number) => void
  onFailure: (error: unknown) => void
  /** The orders that have a request waiting or on its way. */
  onWaiting: (orderIds: string[]) => void
  onDrained: () => void
}

const SPACING_MS = 450
const DEFAULT_WAIT_SECONDS = 2

function secondsToWait({ body }: HttpFailure): number {
  const asked = Math.trunc(toNumber(body?.retryAfter))
  return asked >= 1 ? asked : DEFAULT_WAIT_SECONDS
}

/** Sends a kitchen's moves one by one and in order, at a pace that a busy back end accepts. */
export class KitchenStatusQueue {
  private readonly waiting: StatusRequest[] = []
  private inFlight: StatusRequest | undefined
  private isRunning = false
  private sentAt = 0

  constructor(private readonly host: QueueHost) {}

  enqueue({ orderId, status, from }: StatusRequest): void {
    // The order's last request takes the new status. A request that was put back by the rate limit
    // may stand before it.
    const earlier = this.waiting.findLast((request) => request.orderId === orderId)
    if (earlier) earlier.status = status
    else if (this.inFlight?.orderId === orderId && this.inFlight.status === status) return
    else this.waiting.push({ orderId, status, from })
    this.tellWaiting()
    if (!this.isRunning) void this.drain()
  }

  private async drain(): Promise<void> {
    this.isRunning = true
    while ((this.inFlight = this.waiting.shift())) {
      const seconds = await this.attempt(this.inFlight)
      if (seconds > 0) this.waiting.unshift(this.inFlight)
      this.inFlight = undefined
      this.tellWaiting()
      if (seconds > 0) await pause(seconds * 1000)
    }
    this.isRunning = false
    this.host.onDrained()
  }

  /** Resolves to the seconds after which the request must be sent again, or 0. */
  private async attempt(request: StatusRequest): Promise<number> {
    // At most the spacing, even if the device's clock was set back.
    const early = Math.min(SPACING_MS, this.sentAt + SPACING_MS - Date.now())
    if (early > 0) await pause(early)
    this.sentAt = Date.now()
    try {
      await this.host.send(request)
      this.host.onMoved(request)
      const next = this.waiting.find(({ orderId }) => orderId === request.orderId)
      if (next) next.from = request.status
    } catch (error) {
      if (error instanceof HttpFailure && error.status === 429) {
        const seconds = secondsToWait(error)
        this.host.onRateLimited(seconds)
        return seconds
      }
      this.host.onFailure(error)
    }
    return 0
  }

  private tellWaiting(): void {
    const requests = this.inFlight ? [this.inFlight, ...this.waiting] : this.waiting
    this.host.onWaiting(requests.map(({ orderId }) => orderId))
  }
}
