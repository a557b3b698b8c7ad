/*
 * Provides the two chats that load their history without asking for an account. Each takes its
 * lines from `useSocketLines`, requests the history on joining and hands the rest to `SocketChat`.
 * Their socket errors are only logged, not shown.
 */
import { logFailure } from '@/core/net/failures'
import { useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { EmptyState } from '@/ui/EmptyState'
import { useSocketLines } from '../messages/useSocketLines'
import { SocketChat } from './SocketChat'

/**
 * Goes along with both history requests.
 */
const HISTORY = { limit: 50 }

/**
 * Anyone can open it, but the field works only for a signed-in user, whose id is sent with each
 * line.
 */
export function GlobalChatTab() {
  const { user } = useAuth()
  const chat = useSocketLines('global')
  useSocketEvent('global:error', (failure) => logFailure('Chat global:', failure))
  useSocketRoom(['global:load_history', HISTORY], null, 'answered-on-join')
  return (
    <SocketChat
      title="🌍 Chat Global"
      subtitle="Visible para todos"
      empty={<EmptyState title="No hay mensajes aún">¡Sé el primero en escribir!</EmptyState>}
      placeholder="Mensaje global..."
      chat={chat}
      canWrite={user !== null}
      family="global"
      address={{ userId: user?.id }}
    />
  )
}

/**
 * Writing needs no account, and the address is empty, so no user id goes out with it. `isOwn` is
 * forced to false because `SocketChat` would otherwise mark the user's waiting lines as own.
 */
export function AnonymousChatTab() {
  const chat = useSocketLines('anonymous')
  useSocketEvent('anonymous:error', (failure) => logFailure('Chat anónimo:', failure))
  useSocketRoom(['anonymous:load_history', HISTORY], null, 'answered-on-join')
  return (
    <SocketChat
      title="👤 Chat Anónimo"
      subtitle="Sin revelar identidad"
      empty={<EmptyState title="No hay mensajes aún">¡Escribe algo anónimamente!</EmptyState>}
      placeholder="Mensaje anónimo..."
      chat={chat}
      bubbleOf={() => ({ isAnonymous: true, isOwn: false })}
      canWrite
      family="anonymous"
      address={{}}
    />
  )
}
