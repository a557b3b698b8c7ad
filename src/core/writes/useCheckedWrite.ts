import { useEffect, useEffectEvent } from 'react'
import { present, or, record, type Shape } from '@/core/kept'
import { isOutcomeUnknown, logFailure, statusOf } from '@/core/net/failures'
import { PATIENCE_MS } from '@/core/net/http'
import { canPollNow } from '@/core/net/polling'
import { toast } from '@/ui/overlays/toast'
import {
  type Attempt,
  beginAttempt,
  isBusy,
  readAttempt,
  updateAttempt,
  writeAttempt,
} from './outcomes/attempts'
import { type NamedWrite, useAttempt } from './outcomes/useAttempt'
import { readFirst } from './readFirst'

type CheckedWrite<Input, Answer, Before> = NamedWrite<Input, Answer> & {
  /** Sends the input. The browser keeps it as JSON until the outcome is known. */
  send: (input: Input) => Promise<Answer>
  /** Reads what tells old from new, such as a list's ids. If this fails, nothing is sent. */
  before?: (input: Input) => Promise<Before>
  /** The shape of what `before` gives, as an earlier release may have stored it. */
  known?: Shape<Before>
  /** Reads the result of the write; null if there is none. It throws if it can't tell. */
  find: (input: Input, before: Before) => Promise<Answer | null | undefined>
  /** How long the back end may go on with the write after its page has closed. */
  mayTakeMs?: number
  /** Called when the write turns out not to have happened. It can return the text to show. */
  onMissing?: (input: Input) => string | void
}

const LOOK_AGAIN_MS = 5000
/** For this long, a write that wasn't found is looked for once more before it is sent again. */
const MAY_COME_LATE_MS = 5 * 60_000
const GATEWAY_TIMEOUT = 504

/** Tells whether the page was left. That ends its calls, while the back end goes on with them. */
function watchLeaving() {
  const leaving = new AbortController()
  let hasLeft = false
  for (const event of ['beforeunload', 'pagehide']) {
    window.addEventListener(event, () => (hasLeft = true), { signal: leaving.signal })
  }
  return { hasLeft: () => hasLeft, stop: () => leaving.abort() }
}

/**
 * A write that has no id against repetition, such as a withdrawal or a new raffle. After a lost
 * answer it stays closed, also after a reload, until a read has shown whether it succeeded. It
 * reads by itself, and reports what it finds like any other success.
 */
export function useCheckedWrite<Input, Answer, Before = null>(
  checked: CheckedWrite<Input, Answer, Before>,
) {
  type Kept = { input: Input; before: Before }
  const {
    send,
    before,
    known = or(present, undefined),
    find,
    mayTakeMs = PATIENCE_MS,
    onMissing,
    ...write
  } = checked
  const shape = record<Kept>({ input: write.input ?? present, before: known })
  const { key, attempt, isRunning, error, readOpen, isFree, unreadable, discard, perform } =
    useAttempt<Input, Answer, Kept>(write, shape)

  const lookUp = async (sending: Attempt, sent: Kept) => {
    // While the back end may still be working on it, a missing result says nothing.
    const isOver = sending.state !== 'sent' || Date.now() - sending.sentAt > mayTakeMs
    try {
      const answer = await find(sent.input, sent.before)
      if (answer !== null && answer !== undefined) return { answer }
      return isOver ? 'missing' : 'unknown'
    } catch (failure) {
      logFailure(`No outcome yet of ${write.name}:`, failure)
      return 'unknown'
    }
  }

  /**
   * The first look may come too early: a connection can break while the back end is still working.
   */
  const findLate = async (input: Input) => {
    const last = readAttempt(key)
    const sent = or(shape, undefined)(last?.kept)
    const isRepeated =
      last?.state === 'missing' &&
      Date.now() - last.sentAt < MAY_COME_LATE_MS &&
      JSON.stringify(sent?.input) === JSON.stringify(input)
    const answer = isRepeated && sent ? await find(input, sent.before) : null
    return answer ?? null
  }

  /**
   * Looks for the write once more after its failure was reported: a user who sends it again with
   * one word changed would order a second ride.
   */
  const lookOnceMore = async (input: Input, sentAt: number) => {
    const answer = await findLate(input).catch(() => null)
    if (answer === null) return
    const done = async () => {
      writeAttempt(key, null)
      return answer
    }
    void perform(input, done, sentAt)
  }

  const run = async (input: Input): Promise<boolean> =>
    isFree() &&
    perform(input, async () => {
      const late = await findLate(input)
      writeAttempt(key, null)
      if (late !== null) return late
      const sent = { input, before: (before && (await readFirst(() => before(input)))) as Before }
      const begun = beginAttempt(key, '', sent)
      const end = () => updateAttempt(key, begun.id, null)
      const page = watchLeaving()
      try {
        const answer = await send(input).finally(page.stop)
        end()
        return answer
      } catch (failure) {
        const mayStillRun = page.hasLeft() || statusOf(failure) === GATEWAY_TIMEOUT
        const state = mayStillRun ? 'sent' : 'unanswered'
        updateAttempt(key, begun.id, isOutcomeUnknown(failure) ? { state } : null)
        if (!isOutcomeUnknown(failure)) throw failure
        const outcome = await lookUp({ ...begun, state }, sent)
        if (outcome === 'missing') {
          updateAttempt(key, begun.id, { state: 'missing' })
          setTimeout(() => void lookOnceMore(input, begun.sentAt), LOOK_AGAIN_MS)
        }
        if (typeof outcome === 'string') throw failure
        end()
        return outcome.answer
      }
    })

  const settle = async (): Promise<boolean> => {
    const open = readOpen()
    const sent = open?.kept
    if (!sent || isBusy(key)) return false
    const outcome = await lookUp(open, sent)
    // Another look may have been faster, and has reported the outcome already.
    if (outcome === 'unknown' || readOpen()?.id !== open.id) return false
    updateAttempt(key, open.id, outcome === 'missing' ? { state: 'missing' } : null)
    if (outcome !== 'missing') {
      return perform(sent.input, async () => outcome.answer, open.sentAt)
    }
    const text = onMissing
      ? onMissing(sent.input)
      : 'La operación anterior no se realizó. Puedes intentarlo de nuevo.'
    // Under the write's name, the toast disappears at the next try: beside a success, it would seem to deny it.
    if (text) toast(text, { id: write.name })
    return false
  }

  const isOpen = attempt?.kept !== undefined && !isRunning
  const lookAgain = useEffectEvent(() => {
    if (canPollNow()) void settle()
  })
  useEffect(() => {
    if (!isOpen) return
    const look = () => lookAgain()
    look()
    const timer = setInterval(look, LOOK_AGAIN_MS)
    window.addEventListener('online', look)
    return () => {
      clearInterval(timer)
      window.removeEventListener('online', look)
    }
  }, [isOpen, key])

  return {
    run,
    isRunning,
    error,
    /** The input that was sent and may have succeeded. `run` does nothing while there is one. */
    open: isOpen ? attempt.kept!.input : undefined,
    /** For a form that closes or empties with the answer: what is typed meanwhile would be lost. */
    isClosed: isRunning || isOpen,
    unreadable,
    discard,
    /** Looks now whether the open write has succeeded. */
    settle,
  }
}
