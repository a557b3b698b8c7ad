/*
 * Runs the user's talk with the assistant and allows one question at a time. Sending a line sets
 * `isWaiting`, and an answer, an error, a typing event that says false, or a history with nothing
 * left to answer resets it. The socket handlers write into the same `chat` that `SocketChat`
 * draws, so lines reach the screen only through that shared object. Clearing takes two steps: the
 * dialog emits the request, and the lines go once the backend reports it.
 */
import { Bot, Trash2 } from 'lucide-react'
import { useState } from 'react'
import { backendDate } from '@/core/dates/backendClock'
import { getBackendErrorMessage } from '@/core/net/failures'
import { useSocket, useSocketEvent, useSocketRoom } from '@/core/net/socket'
import { useAuth } from '@/core/session/session'
import { EmptyState } from '@/ui/EmptyState'
import { IconButton } from '@/ui/IconButton'
import { ConfirmDialog } from '@/ui/overlays/ConfirmDialog'
import { Spinner } from '@/ui/Spinner'
import { historyLines } from '../messages/lines'
import { useSocketLines } from '../messages/useSocketLines'
import type { ChatMessageRecord } from '../records'
import { SocketChat } from './SocketChat'

/**
 * Each text is also its React key in `Greeting`, so two entries must not be equal.
 */
const TOPICS = [
  '🛍️ Productos disponibles en tiendas',
  '🔥 Fuegos, monedas y balance',
  '🎮 Bingo, rifas y juegos',
  '🚚 Transporte y delivery',
  '📄 Trámites y documentos',
  '❓ Cualquier duda sobre TarvoQOR',
]

/** The private chat with the platform's assistant, one question at a time. */
export function BotChatTab() {
  // Without a user the room below gets null, so no history is requested and the field stays
  // disabled.
  const { user } = useAuth()
  const { socket, connected } = useSocket()
  const [isWaiting, setIsWaiting] = useState(false)
  const [asksToClear, setAsksToClear] = useState(false)
  const chat = useSocketLines('jov')
  const { lines, add, clear } = chat
  useSocketRoom(user && ['jov:load_history', { userId: user.id }], null, 'answered-on-join')
  useSocketEvent('jov:history', (history) => {
    // After a lost connection the history tells whether an answer is still to come.
    const last = historyLines(history).at(-1)
    // If the last line is the user's own, the flag stays as it is. With [question, answer] waiting
    // ends; with [question] alone a wait that was under way goes on.
    if (!last || last.isBot) setIsWaiting(false)
  })
  useSocketEvent('jov:user_message', add)
  useSocketEvent('jov:bot_response', (answer: ChatMessageRecord) => {
    setIsWaiting(false)
    add(answer)
  })
  // Typing events drive the same flag as sending does, so the wait also shows for a question that
  // was not sent from this tab.
  useSocketEvent('jov:typing', ({ isTyping }: { isTyping: boolean }) => setIsWaiting(isTyping))
  useSocketEvent('jov:history_cleared', clear)
  useSocketEvent('jov:error', (failure) => {
    setIsWaiting(false)
    // The failure becomes a line in the chat, next to the question that caused it. It takes its
    // time from `backendDate` because its neighbours carry backend times too.
    add({
      username: 'Sistema',
      message: getBackendErrorMessage(failure),
      timestamp: backendDate().toISOString(),
      isBot: false,
      isError: true,
    })
  })

  // `bubbleOf` replaces the test by user id in `SocketChat` with one by username, and an answer of
  // the bot is never own, whatever name it carries.
  return (
    <>
      <SocketChat
        title="Bexo IA"
        subtitle="Chat privado con Bexo, tu asistente de TarvoQOR"
        action={
          <IconButton
            isPlain
            label="Limpiar conversación"
            icon={<Trash2 />}
            disabled={lines.length === 0 || isWaiting}
            onClick={() => setAsksToClear(true)}
          />
        }
        empty={<Greeting />}
        placeholder={isWaiting ? 'Espera la respuesta de Bexo...' : 'Pregúntale a Bexo...'}
        chat={chat}
        bubbleOf={({ isBot, isError, username }) => ({
          isBot,
          isError,
          isOwn: !isBot && username === user?.username,
        })}
        canWrite={user !== null}
        isWaiting={isWaiting}
        family="jov"
        address={{ userId: user?.id }}
        onSent={() => setIsWaiting(true)}
      >
        {isWaiting && connected && (
          <p className="flex items-center gap-2 text-soft">
            <Spinner className="size-4" />
            Bexo está pensando...
          </p>
        )}
      </SocketChat>
      <ConfirmDialog
        isOpen={asksToClear}
        title="Limpiar conversación"
        confirmLabel="Limpiar"
        isDangerous
        onConfirm={() => {
          // The dialog closes without waiting for a reply. The lines stay until
          // `jov:history_cleared` arrives.
          socket?.emit('jov:clear_history', { userId: user?.id })
          setAsksToClear(false)
        }}
        onClose={() => setAsksToClear(false)}
      >
        ¿Estás seguro de que quieres limpiar toda la conversación con Bexo?
      </ConfirmDialog>
    </>
  )
}

const Greeting = () => (
  <EmptyState icon={<Bot />} title="¡Hola! Soy Bexo, tu asistente virtual 🤖">
    <p>Pregúntame sobre:</p>
    <ul className="mt-2 grid gap-1 text-left">
      {TOPICS.map((topic) => (
        <li key={topic}>{topic}</li>
      ))}
    </ul>
  </EmptyState>
)
