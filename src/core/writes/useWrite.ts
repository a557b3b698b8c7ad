import { useRef, useState } from 'react'
import { moneyMoved } from '@/core/money/balance'
import {
  type FailureText,
  hideFailure,
  isOutcomeUnknown,
  logFailure,
  showFailure,
  statusOf,
  wasExpirySaid,
  wasTurnedAway,
} from '@/core/net/failures'
import { PATIENCE_MS } from '@/core/net/http'
import { type ReadKey, readAgain } from '@/core/net/queryClient'
import { useAuth } from '@/core/session/session'
import type { WireId } from '@/core/wire'
import { toast } from '@/ui/overlays/toast'

/** The reads that a write changes: every query whose key begins like one of them. */
export type Refreshes = readonly [ReadKey, ...ReadKey[]] | { nothingBecause: string }

/** What is read again afterwards. Every write says it, so that no screen is forgotten. */
export type Effects =
  | { refreshes: Refreshes; movesMoney?: boolean }
  /** All that shows money is read again: balance, history, a store's wallet. */
  | { refreshes?: undefined; movesMoney: true }

export interface Sending<Input, Answer> {
  send: (input: Input) => Promise<Answer>
  /** The signed-in user's own record changes too. */
  refreshesUser?: boolean
  /** The row that an input changes. Different rows may be on their way at the same time. */
  rowOf?: (input: Input) => WireId
  /** The toast of a success; left out when the screen itself shows it. */
  success?: string | ((answer: Answer, input: Input) => string)
  /** The toast of a failure that the back end gives no words for; null when the screen tells it. */
  failure: FailureText | null
  onSuccess?: (answer: Answer, input: Input) => void
  onFailure?: (error: unknown, input: Input) => void
}

export type Write<Input, Answer> = Sending<Input, Answer> & Effects

/** A fault in what follows a write changes nothing about how the write went. */
function afterwards(step: () => unknown): void {
  const take = async () => step()
  take().catch((error: unknown) => logFailure('After a write:', error))
}

/** Somebody else was faster, and has changed, deleted or used up what this was about. */
const OVERTAKEN = [404, 409, 410]

const SLOW = 'Tu solicitud sigue en camino. No hace falta repetirla.'
const slow = new Set<unknown>()

/** A write is never given up, since it may still arrive; a slow one says so, of several until the last. */
export function sayWhileSlow(): () => void {
  const timer = setTimeout(() => {
    slow.add(timer)
    toast.loading(SLOW)
  }, PATIENCE_MS)
  return () => {
    clearTimeout(timer)
    if (slow.delete(timer) && slow.size === 0) toast.dismiss(SLOW)
  }
}

/** Made apart: a function of the hook's own would keep alive all that its first drawing knew. */
const askFor = (running: readonly string[]) => (row: WireId) => running.includes(String(row))

/**
 * One change of server data: sends it, says how it went and refreshes what it touched.
 * `run` resolves to whether it worked, and does nothing while the run before is on its way.
 * What must not happen twice after a lost answer takes `useOperation` or `useCheckedWrite`.
 */
export function useWrite<Input = void, Answer = unknown>(write: Write<Input, Answer>) {
  const { refreshUser } = useAuth()
  // A second press can come before the render that shows the first.
  const onTheirWay = useRef(new Set<string>())
  const [runningRows, setRunningRows] = useState<string[]>([])
  const [error, setError] = useState<Error | null>(null)
  const lastFailure = useRef<Error>(null)

  const refresh = () => {
    if (write.refreshesUser) void refreshUser()
    if (write.movesMoney) void moneyMoved()
    if (write.refreshes && !('nothingBecause' in write.refreshes)) readAgain(write.refreshes)
  }

  const succeed = (answer: Answer, input: Input) => {
    const { success, onSuccess } = write
    if (success) {
      afterwards(() =>
        toast.success(typeof success === 'string' ? success : success(answer, input)),
      )
    }
    afterwards(() => onSuccess?.(answer, input))
    refresh()
    return true
  }

  const fail = (failure: Error, input: Input) => {
    setError(wasExpirySaid(failure) ? null : failure)
    lastFailure.current = failure
    if (write.failure !== null) showFailure(failure, write.failure)
    afterwards(() => write.onFailure?.(failure, input))
    // An open list would offer the same again.
    if (isOutcomeUnknown(failure) || OVERTAKEN.includes(statusOf(failure)!)) refresh()
    // Refused for want of money, most of all: what the screen showed was no longer there.
    else if (write.movesMoney && !wasTurnedAway(failure)) void moneyMoved()
    return false
  }

  const run = async (input: Input): Promise<boolean> => {
    const row = String(write.rowOf?.(input) ?? '')
    if (onTheirWay.current.has(row)) return false
    onTheirWay.current.add(row)
    setRunningRows([...onTheirWay.current])
    setError(null)
    // It is read for longer than the success of this try, and would ask for a third. Rows share it.
    if (!write.rowOf) hideFailure(lastFailure.current)
    const stopSaying = sayWhileSlow()
    const send = async () => write.send(input)
    return send()
      .finally(() => {
        stopSaying()
        onTheirWay.current.delete(row)
      })
      .then(
        (answer) => succeed(answer, input),
        (failure: Error) => fail(failure, input),
      )
      .finally(() => setRunningRows([...onTheirWay.current]))
  }

  return {
    run,
    isRunning: runningRows.length > 0,
    isRunningFor: askFor(runningRows),
    error,
  }
}
