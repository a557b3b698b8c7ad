/*
 * Lets someone try the agent in a chat held in component state, so the messages are gone once the
 * card unmounts. A submitted text is trimmed, added to the list and sent through agent.simulate;
 * the reply, or a line about the failure, is then added as a bot message. Each question goes out
 * alone, without the earlier turns.
 */
import { useState } from 'react'
import { ChatMessage } from '@/chat/ChatMessage'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TextField } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import type { BexoChatMessage } from '../agentRecords'
import { type AgentProps, AgentRefusal } from './agentOf'

const GREETING = '¡Hola! Escribe un mensaje para probar las respuestas del agente.'
const NO_ANSWER = '⚠️ Error al obtener respuesta del agente.'
const UNREACHABLE =
  '❌ No se pudo conectar con el agente. Asegúrate de que BexoHalvex esté encendido y emparejado.'

export function ChatSimulator({ agent }: AgentProps) {
  const [messages, setMessages] = useState<BexoChatMessage[]>([{ role: 'bot', content: GREETING }])
  const [typed, setTyped] = useState('')
  // Appends to the newest list through an updater. The reply comes after the question was added,
  // and spreading a messages value captured earlier could drop that question.
  const add = (role: string, content: string) => setMessages((all) => [...all, { role, content }])
  const ask = useWrite({
    // The field is emptied and the question shown before the request starts, so the question stays
    // in the list when the call fails.
    send: (question: string) => {
      setTyped('')
      add('user', question)
      return agent.simulate(question)
    },
    refreshes: { nothingBecause: 'the agent keeps nothing of a trial' },
    failure: null,
    onSuccess: ({ message }) => add('bot', message),
    // An AgentRefusal means the agent did answer, but without success. Other errors, such as a
    // lost connection, get the text about reaching it.
    onFailure: (error) => add('bot', error instanceof AgentRefusal ? NO_ANSWER : UNREACHABLE),
  })
  return (
    <TitledCard title="Simulador de Chat">
      {/* In reversed order, the list stays scrolled to its newest message. */}
      <div
        role="log"
        aria-label="Mensajes de prueba"
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
        tabIndex={0}
        className="flex h-56 flex-col-reverse overflow-y-auto rounded-field border border-line p-3"
      >
        <div className="grid gap-2">
          {messages.map(({ role, content }, turn) => (
            <ChatMessage key={turn} message={content} isOwn={role === 'user'} />
          ))}
          {ask.isRunning && (
            <p className="animate-pulse text-note text-soft">Bexo está respondiendo...</p>
          )}
        </div>
      </div>
      <form
        className="flex gap-2"
        onSubmit={(event) => {
          event.preventDefault()
          // Blank text is ignored, and '  hola ' is sent as 'hola'. While a reply is awaited the
          // submit button is disabled, which also keeps the Enter key from submitting the form.
          if (typed.trim()) void ask.run(typed.trim())
        }}
      >
        <TextField
          label="Mensaje de prueba"
          isLabelHidden
          placeholder="Escribe un mensaje para probar las respuestas del agente..."
          className="flex-1 [&_input]:truncate"
          // `disabled` would close a phone's keyboard after every message.
          readOnly={ask.isRunning}
          value={typed}
          onChange={setTyped}
        />
        <Button type="submit" look="quiet" disabled={ask.isRunning || !typed.trim()}>
          Enviar
        </Button>
      </form>
    </TitledCard>
  )
}
