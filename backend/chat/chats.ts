/*
 * Runs the chats that live on the socket alone: the global and anonymous ones, those of game rooms
 * and trips, and each user's talk with the assistant. A line passes through write, which checks
 * it, stores it in world.chatLines under the chat's name and hands it to a relay that sends it on.
 * For rooms and trips the same name is also the socket room, so joining, history and sending must
 * build it alike.
 */
import { randomUUID } from 'node:crypto'
import type { ChatMessageRecord } from '@/chat/records'
import type { Family } from '../server/backend.ts'
import { PEOPLE, type PersonName } from '../server/people.ts'
import { answerOfBexo } from './bexo.ts'

export interface ChatsState {
  /** The lines of each chat, by its name: "global", "anonymous", "room:bingo:482913", "transport:<id>"… */
  chatLines: Map<string, ChatMessageRecord[]>
}

/**
 * Lets backend.world.chatLines be typed here; its first content comes from chatsState.
 */
declare module '../server/world.ts' {
  interface World extends ChatsState {}
}

export const minutesAgo = (minutes: number) => new Date(Date.now() - minutes * 60_000).toISOString()

/**
 * Without an author the line has neither userId nor username, as the anonymous chat needs.
 */
const said = (minutes: number, message: string, author?: PersonName): ChatMessageRecord => ({
  id: randomUUID(),
  message,
  timestamp: minutesAgo(minutes),
  ...(author && { userId: PEOPLE[author].id, username: author }),
})

/**
 * A function, so that each call makes a new Map with times counted back from now. Lines stand
 * oldest first, because histories are cut from the end of the list.
 */
export const chatsState = (): ChatsState => ({
  chatLines: new Map([
    [
      'global',
      [
        said(52, '¡Buenos días, familia! ☀️', 'rosa'),
        said(47, '¿Alguien sabe si La Espiga abre hoy?', 'valeria'),
        said(45, 'Abierto hasta las 8, y con cachitos recién salidos 🥐', 'luis'),
        said(12, 'Sala de bingo a las 6, ¿quién se anota?', 'carlos'),
      ],
    ],
    [
      'anonymous',
      [
        said(90, 'Me gasté el quince en rifas y no me arrepiento'),
        said(31, 'Yo también estoy esperando que me escriba 🙈'),
      ],
    ],
  ]),
})

const LONGEST = 500

/** The chats that use only the socket. Its connection tells who writes. */
export const chats: Family = {
  state: chatsState,
  socket(socket, user, backend) {
    const author = { userId: user.id, username: user.username }
    // Stores the new empty list at once, so that a line pushed to the result is kept.
    const linesOf = (chat: string) => {
      const { chatLines } = backend.world
      if (!chatLines.has(chat)) chatLines.set(chat, [])
      return chatLines.get(chat)!
    }
    /** Saves a line and passes it to `relay`, or refuses an invalid one. */
    const write = (
      chat: string,
      payload: { message?: unknown } | undefined,
      by: Partial<ChatMessageRecord>,
      relay: (line: ChatMessageRecord) => void,
    ) => {
      // Anything but a string counts as empty and is refused. Length is measured after trimming,
      // so 500 letters with spaces around them still pass.
      const message = typeof payload?.message === 'string' ? payload.message.trim() : ''
      if (message === '' || message.length > LONGEST) {
        // The part before the first colon names the event: "room:bingo:482913" gives "room:error",
        // and "global" stays "global:error".
        socket.emit(`${chat.split(':')[0]}:error`, {
          message: `Escribe entre 1 y ${LONGEST} caracteres`,
        })
        return
      }
      const line = { id: randomUUID(), message, timestamp: new Date().toISOString(), ...by }
      linesOf(chat).push(line)
      relay(line)
    }

    // An empty author for the anonymous chat means that the sender's identity is neither stored
    // nor sent.
    for (const [family, by] of [
      ['global', author],
      ['anonymous', {}],
    ] as const) {
      socket.on(`${family}:load_history`, ({ limit = 50 } = {}) => {
        // Takes the newest lines: of 60 saved ones, a limit of 50 gives the 11th to the 60th.
        socket.emit(`${family}:history`, linesOf(family).slice(-limit))
      })
      socket.on(`${family}:chat_message`, (payload) => {
        write(family, payload, by, (line) => backend.emitToAll(`${family}:chat_message`, line))
      })
    }

    const groups = {
      room: ({ roomType = '', roomCode = '' } = {}) => `room:${roomType}:${roomCode}`,
      transport: ({ requestId = '' } = {}) => `transport:${requestId}`,
    }
    /** Refuses everybody but driver and passenger in a trip's chat. */
    const isRefused = (family: string, payload?: { requestId?: string }) => {
      if (family !== 'transport') return false
      // An unknown trip leaves ride undefined, which equals no user's id, so it is refused as
      // well.
      const ride = backend.world.rides.find(({ id }) => id === payload?.requestId)
      if (user.id === ride?.requester_user_id || user.id === ride?.driver_user_id) return false
      socket.emit('transport:error', { message: 'No participas en este viaje' })
      return true
    }
    for (const [family, chatOf] of Object.entries(groups)) {
      socket.on(`${family}:join_chat`, (payload) => {
        // Must come before the join, since members of the socket room receive the trip's later
        // lines.
        if (isRefused(family, payload)) return
        void socket.join(chatOf(payload))
        socket.emit(`${family}:history`, linesOf(chatOf(payload)).slice(-50))
      })
      socket.on(`${family}:leave_chat`, (payload) => void socket.leave(chatOf(payload)))
      socket.on(`${family}:chat_message`, (payload) => {
        if (isRefused(family, payload)) return
        const chat = chatOf(payload)
        // The payload exists by now for a trip: without one, isRefused would have found no ride.
        const by = family === 'transport' ? { ...author, requestId: payload.requestId } : author
        write(chat, payload, by, (line) => backend.emit(chat, `${family}:chat_message`, line))
      })
    }

    const ownChat = `jov:${user.id}`
    const tellUser = (event: string, payload?: unknown) =>
      backend.emit(`user:${user.id}`, event, payload)
    socket.on('jov:load_history', () => socket.emit('jov:history', linesOf(ownChat)))
    socket.on('jov:clear_history', () => {
      // Drops the whole list; linesOf starts an empty one at the next use.
      backend.world.chatLines.delete(ownChat)
      tellUser('jov:history_cleared')
    })
    socket.on('jov:chat_message', (payload) => {
      // The relay runs after a valid line is saved, so a refused question brings neither the
      // typing sign nor an answer.
      write(ownChat, payload, author, (question) => {
        // Taken before the delay: if the history is cleared within those 800 ms, the answer goes
        // into the dropped list and the new history stays empty.
        const lines = linesOf(ownChat)
        tellUser('jov:user_message', question)
        tellUser('jov:typing', { isTyping: true })
        setTimeout(() => {
          const answer: ChatMessageRecord = {
            id: randomUUID(),
            username: 'Bexo',
            message: answerOfBexo(question.message, user),
            timestamp: new Date().toISOString(),
            isBot: true,
          }
          lines.push(answer)
          tellUser('jov:bot_response', answer)
        }, 800)
      })
    })
  },
}
