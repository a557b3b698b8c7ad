import { useQueryClient } from '@tanstack/react-query'
import { useState } from 'react'
import { goTo } from '@/core/links/goTo'
import { paths } from '@/core/links/paths'
import { getBackendErrorMessage, statusOf } from '@/core/net/failures'
import { http } from '@/core/net/http'
import { pendingRenewal } from '@/core/session/expiry'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useLateFailure } from '@/core/writes/useLateFailure'
import type { chatQueries } from '../queries'
import type { MessageBody, StoreConversationMessage, Thread } from '../records'
import { countAlike } from './conversations'

/** Stands in for a lost answer: the message was found in the thread. */
export const FOUND = 'found'

/** Sends messages to one conversation, each only once, even if an answer is lost. */
export function useMessageSending<Answer>({
  to,
  storeSlug,
  path,
  thread,
  isMine,
  onSent,
}: {
  /** The name of the recipient. */
  to: string
  storeSlug: string
  path: string
  thread: ReturnType<typeof chatQueries.ownThread>
  isMine: (message: StoreConversationMessage) => boolean
  onSent: (answer: Answer | typeof FOUND, body: MessageBody) => void
}) {
  const queryClient = useQueryClient()
  const [failure, setFailure] = useState<string | null>(null)
  const name = `message:${path}`
  const sayLate = useLateFailure(name, () => void goTo(paths.storeChat(storeSlug)))
  const timesSaid = (body: MessageBody, held: Thread | undefined) =>
    countAlike(body, held?.messages.filter(isMine) ?? [])

  /** A refused thread doesn't stop a message, which may still be accepted. A lost connection does. */
  const readThread = () =>
    readNow(thread).catch((error: unknown) => {
      if (statusOf(error) === undefined) throw error
      return undefined
    })

  const sending = useCheckedWrite<MessageBody, Answer | typeof FOUND, number>({
    name,
    send: (body) => http.post<Answer>(path, body),
    // The thread is read first if it hasn't loaded yet: yesterday's "Hola" must not pass for this one.
    before: async (body) =>
      timesSaid(body, queryClient.getQueryData(thread.queryKey) ?? (await readThread())),
    find: async (body, before) => (timesSaid(body, await readNow(thread)) > before ? FOUND : null),
    refreshes: { nothingBecause: 'the message is added to its thread' },
    failure: null,
    onSuccess: (answer, body) => {
      setFailure(null)
      onSent(answer, body)
    },
    onFailure(error, { type }, isOpen) {
      sayLate(isOpen, `llegó tu mensaje a ${to}`)
      setFailure(
        getBackendErrorMessage(
          error,
          type ? 'Error al enviar producto.' : 'Ocurrió un error al enviar el mensaje.',
        ),
      )
      // The failure asks to sign in, and is removed once that is done.
      void pendingRenewal()?.then(() => setFailure(null))
    },
  })

  return {
    send: (body: MessageBody) => {
      if (sending.open) return void sending.settle()
      setFailure(null)
      void sending.run(body)
    },
    isRunning: sending.isRunning,
    failure: sending.open
      ? 'Aún no sabemos si tu mensaje llegó. Lo comprobamos en cuanto haya conexión.'
      : failure,
  }
}
