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
    /** Names the operation, such as `sale:${storeId}`. Each user can have one open of each name. */
    name: string
    /** `isOpen`: the write may have succeeded all the same. */
    onFailure?: (error: unknown, input: Input, isOpen: boolean) => void
  }

const JUST_NOW_MS = 60_000
/** A success that is found later names its time: the user may be doing something else now. */
const withTime = (success: string, sentAt = Infinity) =>
  Date.now() - sentAt > JUST_NOW_MS ? `${success} (a las ${formatTime(sentAt)})` : success

/** What `useOperation` and `useCheckedWrite` share: the open attempt, and telling its outcome. */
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
