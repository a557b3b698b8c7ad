import { useSyncExternalStore } from 'react'
import { formatTime } from '@/core/format'
import { useKeeperId } from '@/core/session/useSessionRenewal'
import { toast } from '@/ui/overlays/toast'
import { type Effects, type Sending, useWrite } from '../useWrite'
import { isBusy, openAttemptSnapshot, readOpenAttempt, watchAttempts, whileBusy } from './attempts'

export type NamedWrite<Input, Answer> = Omit<
  Sending<Input, Answer>,
  'send' | 'rowOf' | 'onFailure'
> &
  Effects & {
    /** Which operation this is, such as `sale:${storeId}`. Each person has one of a name open. */
    name: string
    /** `isOpen`: it may have gone through all the same, and nobody knows yet. */
    onFailure?: (error: unknown, input: Input, isOpen: boolean) => void
  }

const JUST_NOW_MS = 60_000
/** What was sent an hour ago would pass for what its sender is doing now. */
const withTime = (success: string, sentAt = Infinity) =>
  Date.now() - sentAt > JUST_NOW_MS ? `${success} (a las ${formatTime(sentAt)})` : success

/** What both kinds of operation share: the open attempt, and the telling of an outcome. */
export function useAttempt<Input, Answer, Kept>(write: NamedWrite<Input, Answer>) {
  const { name, success, onSuccess, onFailure, ...rest } = write
  const key = `${name}:${useKeeperId() ?? 'anon'}`
  const attempt = useSyncExternalStore(watchAttempts, () => openAttemptSnapshot(key))
  const isRunning = useSyncExternalStore(watchAttempts, () => isBusy(key))

  const telling = useWrite<{ input: Input; work: () => Promise<Answer>; sentAt?: number }, Answer>({
    ...rest,
    send: ({ work }) => whileBusy(key, work),
    success:
      success &&
      ((answer, { input, sentAt }) =>
        withTime(typeof success === 'function' ? success(answer, input) : success, sentAt)),
    onSuccess: (answer, { input }) => onSuccess?.(answer, input),
    onFailure: (error, { input }) => onFailure?.(error, input, readOpenAttempt(key) !== null),
  })

  return {
    key,
    attempt,
    kept: attempt?.kept as Kept | undefined,
    isRunning,
    error: telling.error,
    /**
     * Does the work as a write of `input`, with its toast, its refreshes and its next steps. `sentAt`: it was
     * done then, and is only found now.
     */
    perform: async (input: Input, work: () => Promise<Answer>, sentAt?: number) => {
      if (isBusy(key)) return false
      // What `useLateFailure` said of the try before.
      toast.dismiss(name)
      return telling.run({ input, work, sentAt })
    },
  }
}
