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

/** The reads that a write changes: every query whose key begins with one of these keys. */
export type Refreshes = readonly [ReadKey, ...ReadKey[]] | { nothingBecause: string }

/** What is read again after a write. Every write has to say it, so that no screen is forgotten. */
export type Effects =
  | { refreshes: Refreshes; movesMoney?: boolean }
  /** Reads again all that shows money: the balance, the history, a store's wallet. */
  | { refreshes?: undefined; movesMoney: true }

export interface Sending<Input, Answer> {
  send: (input: Input) => Promise<Answer>
  /** Whether the signed-in user's own record changes too. */
  refreshesUser?: boolean
  /** The row that an input changes. Different rows can be sent at the same time. */
  rowOf?: (input: Input) => WireId
  /** The toast of a success; absent when the screen itself shows it. */
  success?: string | ((answer: Answer, input: Input) => string)
  /** The toast of a failure for which the back end gives no text; null when the screen shows it. */
  failure: FailureText | null
  onSuccess?: (answer: Answer, input: Input) => void
  onFailure?: (error: unknown, input: Input) => void
}

export type Write<Input, Answer> = Sending<Input, Answer> & Effects

/** Runs a step after a write. An error in it doesn't make the write a failure. */
function afterwards(step: () => unknown): void {
  const take = async () => step()
  take().catch((error: unknown) => logFailure('After a write:', error))
}

/** The row was changed, deleted or used up by somebody else before. */
const OVERTAKEN = [404, 409, 410]

const SLOW = 'Tu solicitud sigue en camino. No hace falta repetirla.'
const slow = new Set<unknown>()

/** Says after a while that a write is slow: it is never given up, since it may still arrive. */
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

/** Outside the hook: a function made inside would keep alive all data of its first render. */
const askFor = (running: readonly string[]) => (row: WireId) => running.includes(String(row))

/**
 * One change of data on the back end: sends it, reports the outcome and reads again what it has
 * changed. `run` resolves to whether it succeeded, and does nothing while the last run is under
 * way. What must not happen twice after a lost answer needs `useOperation` or `useCheckedWrite`.
 */
export function useWrite<Input = void, Answer = unknown>(write: Write<Input, Answer>) {
  const { refreshUser } = useAuth()
  // A ref, because a second press can come before the render after the first.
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
    // Otherwise an open list would offer the same again.
    if (isOutcomeUnknown(failure) || OVERTAKEN.includes(statusOf(failure)!)) refresh()
    // The write may have been refused for lack of money: the balance on screen was too old.
    else if (write.movesMoney && !wasTurnedAway(failure)) void moneyMoved()
    return false
  }

  const run = async (input: Input): Promise<boolean> => {
    const row = String(write.rowOf?.(input) ?? '')
    if (onTheirWay.current.has(row)) return false
    onTheirWay.current.add(row)
    setRunningRows([...onTheirWay.current])
    setError(null)
    // The last failure's toast would stay beside a success. Rows share it, so theirs isn't hidden.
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
