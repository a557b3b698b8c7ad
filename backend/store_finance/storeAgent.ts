/*
 * Answers questions from a store's documents by matching words, and lets staff manage those
 * documents and the conversations. Each store has one agent in world.agents, created at its first
 * use. Documents come from staff, from conversations and from the store's rules, and all of these
 * pass through keep, which replaces a document of the same name. A simulated question is answered
 * from the store's public information and the documents that are switched on.
 */
import type { Request } from 'express'
import { plainText } from '@/core/search'
import { hasSettingsManage } from '@/store/people/staffRights'
import type {
  BexoAgentStatus,
  BexoChatMessage,
  BexoChatSummary,
  BexoWikiFile,
} from '@/store_finance/agentRecords'
import type { Family } from '../server/backend.ts'
import { STORES } from '../server/people.ts'
import { refuse } from '../server/refusal.ts'
import { storeDayOf } from '../server/storeDays.ts'

/**
 * The filename identifies a document within its agent. The content is sent only when a single
 * document is asked for.
 */
type StoredDocument = BexoWikiFile & { content: string }

interface Agent {
  status: BexoAgentStatus
  documents: StoredDocument[]
  chats: { id: string; history: BexoChatMessage[] }[]
}

export interface StoreAgentState {
  /** By store id. */
  agents: Record<string, Agent>
}

/**
 * Adds only the type of agents to World; the value comes from the family's state.
 */
declare module '../server/world.ts' {
  interface World extends StoreAgentState {}
}

/**
 * The title is taken from a heading at the very start of the text: '# Horario\n…' gives 'Horario'.
 * Without one the filename serves. A document starts switched on, and keep puts back the old
 * switch when it replaces one.
 */
const written = (filename: string, content: string, source = 'manual'): StoredDocument => ({
  filename,
  content,
  source,
  title: /^# (.+)/.exec(content)?.[1] ?? filename,
  lastUpdated: storeDayOf(Date.now()),
  enabled: true,
})

/**
 * Lines take turns, starting with the customer: places 0 and 2 are 'user', 1 and 3 'assistant'.
 * Two messages in a row from one side can't be written this way.
 */
const chat = (id: string, ...lines: string[]) => ({
  id,
  history: lines.map((content, turn) => ({ role: turn % 2 ? 'assistant' : 'user', content })),
})

/**
 * Builds new objects at each call, so changes in one world don't reach another.
 */
export const storeAgentState = (): StoreAgentState => ({
  agents: {
    [STORES.espiga.id]: {
      status: { waState: 'open', waPhoneNumber: '584145550102' },
      documents: [
        written('horario.md', '# Horario\nNuestro horario es de 6:00 a 20:00, todos los días.'),
        written('envios.md', '# Envíos\nHacemos envíos y delivery en Chacao y Altamira.'),
        written('encargos.md', '# Encargos\nLas tortas se encargan con dos días de antelación.'),
      ],
      chats: [
        chat(
          '584125550147',
          'Buenas, ¿tienen pan de jamón hoy?',
          '¡Sí! Sale del horno a las 11:00.',
          'Apártame dos, por favor',
          'Listo, te los guardamos hasta las 18:00.',
        ),
        chat('584245550163', '¿Hacen delivery a Altamira?'),
      ],
    },
  },
})

/** Saves a document. A new version keeps the place and the switch of the old one. */
function keep({ documents }: Agent, document: StoredDocument): void {
  const before = documents.find(({ filename }) => filename === document.filename)
  // Assigning into the old object keeps its place in the list. The switch comes last because the
  // new document brings enabled: true, which would turn a disabled one back on.
  if (before) Object.assign(before, document, { enabled: before.enabled })
  else documents.push(document)
}

/** Makes a document of a conversation. False if that was too short. */
function learn(agent: Agent, { id, history }: Agent['chats'][number]): boolean {
  // A single message has no answer to learn from.
  if (history.length < 2) return false
  const lines = history.map(({ content }) => content).join('\n')
  // The name comes from the chat's id, so learning from the same chat again replaces its document
  // instead of adding another.
  keep(agent, written(`cliente-${id}.md`, `# Cliente +${id}\n${lines}`, 'conversación'))
  return true
}

/** The line that shares most words with the question. */
function answerFrom(texts: string[], question: string): string {
  // Words under four characters are ignored, as they would match nearly any line. A question
  // without longer words gives no match and leads to the fixed reply.
  const words = plainText(question).match(/\w{4,}/g) ?? []
  // '¿Hacen delivery a Altamira?' shares 'delivery' and 'altamira' with the line about deliveries,
  // which scores 2; 'hacen' is not part of 'hacemos'. Headings are left out, so a bare title is
  // never the answer. Sorting is stable, so in a tie the earlier line wins.
  const [best] = texts
    .flatMap((text) => text.split('\n'))
    .filter((line) => !line.startsWith('#'))
    .map((line) => ({
      line,
      shared: words.filter((word) => plainText(line).includes(word)).length,
    }))
    .toSorted((a, b) => b.shared - a.shared)
  // There is no best line if the texts are empty, and one that shares no word is no answer either.
  return best?.shared ? best.line : 'Eso no lo sé todavía. Ya te atiende alguien del equipo.'
}

const AGENT = '/bexo/store/:id/bexo'
const DONE = { success: true }

/** A stand-in for the AI agent that answers a store's customers. */
export const storeAgent: Family = {
  state: storeAgentState,
  routes(router, backend) {
    const agentOf = (req: Request<{ id: string }>): Agent => {
      backend.staffOf(req, req.params.id, hasSettingsManage)
      // The new agent is stored and not just returned; otherwise the first document saved for a
      // store would be lost.
      return (backend.world.agents[req.params.id] ??= {
        status: { waState: 'close', waPhoneNumber: null },
        documents: [],
        chats: [],
      })
    }
    const documentIn = ({ documents }: Agent, name: string) =>
      documents.find(({ filename }) => filename === name) ?? refuse(404, 'Documento no encontrado')
    const chatIn = ({ chats }: Agent, chatId: string) =>
      chats.find(({ id }) => id === chatId) ?? refuse(404, 'Conversación no encontrada')

    router.get(`${AGENT}/status`, (req, res) => {
      res.json(agentOf(req).status)
    })

    router.get(`${AGENT}/wiki`, (req, res) => {
      // Leaves the text out of the list and sends the rest of each document.
      res.json({ ...DONE, files: agentOf(req).documents.map(({ content: _, ...file }) => file) })
    })
    router.post(`${AGENT}/wiki/toggle`, (req, res) => {
      const { filename, enabled } = req.body as BexoWikiFile
      documentIn(agentOf(req), filename).enabled = enabled
      res.json(DONE)
    })
    router.post(`${AGENT}/wiki/save`, (req, res) => {
      const { filename, content } = req.body as StoredDocument
      // Saving by hand also sets the source to 'manual', even for a document that came from a
      // conversation.
      keep(agentOf(req), written(filename, content))
      res.json(DONE)
    })
    router.get(`${AGENT}/wiki/:name`, (req, res) => {
      res.json({ ...DONE, content: documentIn(agentOf(req), req.params.name).content })
    })
    router.delete(`${AGENT}/wiki/:name`, (req, res) => {
      const agent = agentOf(req)
      // documentIn refuses an unknown name first. Otherwise indexOf would give −1, and splice
      // would remove the last document.
      agent.documents.splice(agent.documents.indexOf(documentIn(agent, req.params.name)), 1)
      res.json(DONE)
    })

    router.get(`${AGENT}/crm/chat-ids`, (req, res) => {
      // A chat without messages gets no excerpt.
      res.json(
        agentOf(req).chats.map(({ id, history }) => ({
          id,
          metadata: { lastMessageExcerpt: history.at(-1)?.content.slice(0, 60) },
        })) satisfies BexoChatSummary[],
      )
    })
    router.get(`${AGENT}/crm/chat/:chat`, (req, res) => {
      res.json({ ...DONE, history: chatIn(agentOf(req), req.params.chat).history })
    })
    router.delete(`${AGENT}/crm/chat/:chat`, (req, res) => {
      const agent = agentOf(req)
      // As with documents, chatIn must find the chat before splice runs. A document learned from
      // the chat stays.
      agent.chats.splice(agent.chats.indexOf(chatIn(agent, req.params.chat)), 1)
      res.json(DONE)
    })
    router.post(`${AGENT}/crm/analyze/:chat`, (req, res) => {
      const agent = agentOf(req)
      res.json({ success: learn(agent, chatIn(agent, req.params.chat)) })
    })
    router.post(`${AGENT}/crm/analyze-batch`, (req, res) => {
      const agent = agentOf(req)
      // Chats that are too short are passed over without a word in the answer. The learning is
      // finished before the 202 is sent.
      for (const one of agent.chats) learn(agent, one)
      res.status(202).json({})
    })
    router.post(`${AGENT}/crm/generate-rules`, (req, res) => {
      const rules = backend.storeOf(req.params.id).agent_prompt ?? 'Responde con amabilidad.'
      // The filename is fixed, so generating again replaces the rules and keeps their switch.
      keep(agentOf(req), written('reglas.md', `# Reglas de atención\n${rules}`, 'generado'))
      res.json(DONE)
    })

    router.post(`${AGENT}/simulate`, (req, res) => {
      // Public information goes first and so wins ties. Disabled documents contribute nothing, and
      // the question is not added to any chat.
      const known = [
        backend.storeOf(req.params.id).public_info ?? '',
        ...agentOf(req).documents.flatMap(({ enabled, content }) => (enabled ? content : [])),
      ]
      res.json({ ...DONE, message: answerFrom(known, (req.body as { message: string }).message) })
    })
  },
}
