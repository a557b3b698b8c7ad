import { useSyncExternalStore } from 'react'
import { formatDateTime, formatTime } from '@/core/format'
import type { Shape } from '@/core/kept'
import { useKeeperId } from '@/core/session/useSessionRenewal'
import { toast } from '@/ui/overlays/toast'
import { type Effects, type Sending, useWrite } from '../useWrite'
import {
  isBusy,
  openAttemptSnapshot,
  readOpenAttempt,
  watchAttempts,
  whileBusy,
  writeAttempt,
} from './attempts'

/**
 * `input` is the shape of what is sent, as an earlier release may have stored it. Without a field
 * that it needs, an open attempt is neither sent again nor looked up, and its owner is told so.
 */
type KeptInput<Input> =
  | { movesMoney: true; input: Shape<Input> }
  | { movesMoney?: false; input?: Shape<Input> }

export type NamedWrite<Input, Answer> = Omit<
  Sending<Input, Answer>,
  'send' | 'rowOf' | 'onFailure'
> &
  Effects &
  KeptInput<Input> & {
    /** Names the operation, such as `sale:${storeId}`. Each user can have one open of each name. */
    name: string
    /** `isOpen`: the write may have succeeded all the same. */
    onFailure?: (error: unknown, input: Input, isOpen: boolean) => void
  }

const JUST_NOW_MS = 60_000
/** A success that is found later names its time: the user may be doing something else now. */
const withTime = (success: string, sentAt = Infinity) =>
  Date.now() - sentAt > JUST_NOW_MS ? `${success} (a las ${formatTime(sentAt)})` : success

const UNREADABLE = (sentAt: number) =>
  `Una operación anterior (${formatDateTime(sentAt)}) quedó sin respuesta, y puede haberse realizado.`

/** What `useOperation` and `useCheckedWrite` share: the open attempt, and telling its outcome. */
export function useAttempt<Input, Answer, Kept>(
  write: NamedWrite<Input, Answer>,
  shape: Shape<Kept>,
) {
  const { name, success, onSuccess, onFailure, ...rest } = write
  const key = `${name}:${useKeeperId() ?? 'anon'}`
  const attempt = useSyncExternalStore(watchAttempts, () => openAttemptSnapshot(key, shape))
  const isRunning = useSyncExternalStore(watchAttempts, () => isBusy(key))
  const readOpen = () => readOpenAttempt(key, shape)
  const discard = () => writeAttempt(key, null)

  const telling = useWrite<{ input: Input; work: () => Promise<Answer>; sentAt?: number }, Answer>({
    ...rest,
    send: ({ work }) => whileBusy(key, work),
    success:
      success &&
      ((answer, { input, sentAt }) =>
        withTime(typeof success === 'function' ? success(answer, input) : success, sentAt)),
    onSuccess: (answer, { input }) => onSuccess?.(answer, input),
    onFailure: (error, { input }) => onFailure?.(error, input, readOpen() !== null),
  })

  return {
    key,
    attempt,
    readOpen,
    isRunning,
    error: telling.error,
    /** Said of an open attempt that this release can't read. Only its owner can look it up. */
    unreadable:
      attempt && attempt.kept === undefined && !isRunning ? UNREADABLE(attempt.sentAt) : undefined,
    /** Forgets the open attempt, for an owner who has looked it up. The same input then gets a new id. */
    discard,
    /** Whether another attempt may begin. The owner of an unreadable one is asked first. */
    isFree: () => {
      const open = readOpen()
      if (!open) return true
      const question = `${UNREADABLE(open.sentAt)} ¿Ya lo revisaste?`
      if (open.kept !== undefined || !window.confirm(question)) return false
      discard()
      return true
    },
    /**
     * Runs `work` as a write of `input`, with its toast, refreshes and next steps. `sentAt` is
     * given when the write happened earlier, and is only found now.
     */
    perform: async (input: Input, work: () => Promise<Answer>, sentAt?: number) => {
      if (isBusy(key)) return false
      // Removes what `useLateFailure` has said of the last try.
      toast.dismiss(name)
      return telling.run({ input, work, sentAt })
    },
  }
}
