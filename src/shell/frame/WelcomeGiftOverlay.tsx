import { useEffect, useState } from 'react'
import { logFailure } from '@/core/net/failures'
import { appQueryClient } from '@/core/net/queryClient'
import { lazyPart } from '@/core/screens/lazyPart'
import { useAuth } from '@/core/session/session'
import { readStored, writeStored } from '@/core/storage'
import { inboxQueries } from '../inbox/queries'
import type { InboxMessage } from '../records'

const WelcomeGift = lazyPart(() => import('./WelcomeGift').then((m) => m.WelcomeGift))

const WELCOME_TYPES = ['welcome_event', 'welcome_event_notification']
const isUnreadWelcome = ({ is_read, metadata }: InboxMessage) =>
  !is_read && WELCOME_TYPES.includes(metadata?.type ?? '')

const answeredKey = (userId: string) => `welcome_shown_${userId}`

/** A user whose gift was refused can go on without it until the page reloads. */
let isPutOff = false

const isSettled = (userId: string) => isPutOff || readStored(answeredKey(userId)) !== null

async function findWelcomeGift(userId: string): Promise<InboxMessage | undefined> {
  if (isSettled(userId)) return undefined
  try {
    const messages = await appQueryClient.fetchQuery(inboxQueries.messages(userId))
    // The gift may have been accepted while the messages were loading.
    return isSettled(userId) ? undefined : messages.find(isUnreadWelcome)
  } catch (error) {
    logFailure('Regalo de bienvenida:', error)
    return undefined
  }
}

/** Greets a user with the welcome gift from the inbox, once per device. */
export function WelcomeGiftOverlay() {
  const { user } = useAuth()
  const [gift, setGift] = useState<InboxMessage>()

  useEffect(() => {
    if (user) void findWelcomeGift(user.id).then((found) => found && setGift(found))
  }, [user])

  if (!user || !gift) return null
  return (
    <WelcomeGift
      gift={gift}
      onAnswered={() => {
        writeStored(answeredKey(user.id), 'true')
        setGift(undefined)
      }}
      onPutOff={() => {
        isPutOff = true
        setGift(undefined)
      }}
    />
  )
}
