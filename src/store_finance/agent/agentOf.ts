/*
 * Gathers the reads and calls for one store's agent: query options for what the screens show,
 * async functions for what they ask of it. Most answers pass through succeeded, which gives back
 * the answer or throws an AgentRefusal. Saving, toggling and deleting each come with a second
 * function that reads the agent again to tell whether the change is in place. The query keys hold
 * the store's id, so stores do not share cached answers.
 */
import { queryOptions } from '@tanstack/react-query'
import { apiPath, http } from '@/core/net/http'
import { listOf, type WireId } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import type {
  BexoAgentStatus,
  BexoChatMessage,
  BexoChatSummary,
  BexoWikiFile,
} from '../agentRecords'

/**
 * Both the flag and the whole answer may be missing. What that means differs: succeeded takes it
 * for a refusal, analyzeAll for success, and history for an empty list.
 */
type Answer<Fields = object> = ({ success?: boolean } & Fields) | undefined

/** The agent answered that it has failed. It gives no reason, so each screen has its own text. */
export class AgentRefusal extends Error {}

/**
 * Throws for an empty answer, a missing flag and a false one alike. An error of the call itself
 * passes through unchanged, so callers can tell the two apart with instanceof.
 */
async function succeeded<Fields>(call: Promise<Answer<Fields>>): Promise<Fields> {
  const answer = await call
  if (!answer?.success) throw new AgentRefusal()
  return answer
}

/** Each opening asks the agent again, as its state changes, but only once, as it may be switched off. */
const FRESH = { staleTime: 0, retry: false }

/** All that can be read from a store's AI agent, or asked of it. */
export function agentOf(storeId: WireId) {
  const base = apiPath`/api/bexo/store/${storeId}/bexo`
  const documentPath = (filename: string) => base + apiPath`/wiki/${filename}`
  const chatPath = (chatId: string) => base + apiPath`/crm/chat/${chatId}`
  const documents = queryOptions({
    ...FRESH,
    queryKey: ['store-agent-documents', storeId],
    queryFn: async ({ signal }) =>
      (await succeeded<{ files?: BexoWikiFile[] }>(http.get(`${base}/wiki`, { signal }))).files ??
      [],
  })
  // Compares names exactly, so 'Envios.md' does not find 'envios.md'. The result is undefined when
  // there is no such document.
  const documentNow = async (name: string) =>
    (await readNow(documents)).find(({ filename }) => filename === name)
  const hasDocument = async (name: string) => (await documentNow(name)) !== undefined
  const readDocument = async (filename: string): Promise<WikiDocument> => {
    const { content } = await succeeded<{ content?: string }>(http.get(documentPath(filename)))
    return { filename, content: content ?? '' }
  }
  // Sets no staleTime, unlike the other reads here; LearningCard sets it to 0 when it fetches the
  // list for the dialog.
  const chats = queryOptions({
    retry: false,
    queryKey: ['store-agent-chats', storeId],
    queryFn: async ({ signal }) => {
      const answer = await http.get<BexoChatSummary[]>(`${base}/crm/chat-ids`, { signal })
      return listOf(answer)
    },
  })
  return {
    documents,
    hasDocument,
    /** The full text of its documents, with one call for each. */
    knowledge: queryOptions({
      ...FRESH,
      queryKey: [...documents.queryKey, 'texts'],
      // Reads the list first, then the texts of the enabled documents at the same time. They keep
      // the order of the list, and one failed read fails them all, so a partial set is not
      // returned.
      queryFn: async () => {
        const used = (await readNow(documents)).filter(({ enabled }) => enabled)
        return Promise.all(used.map(({ filename }) => readDocument(filename)))
      },
    }),
    status: queryOptions({
      ...FRESH,
      queryKey: ['store-agent-status', storeId],
      // A query function must not return undefined, so an empty answer becomes an empty object,
      // which StatusCard shows as not linked.
      queryFn: async ({ signal }) =>
        (await http.get<BexoAgentStatus | undefined>(`${base}/status`, { signal })) ?? {},
    }),
    chats,
    history: (chatId: string) =>
      queryOptions({
        ...FRESH,
        queryKey: ['store-agent-history', storeId, chatId],
        queryFn: async ({ signal }) => {
          const answer = await http.get<Answer<{ history?: BexoChatMessage[] }>>(chatPath(chatId), {
            signal,
          })
          return (answer?.success && answer.history) || []
        },
      }),

    readDocument,
    // The change is in place if the text read back equals the one sent.
    saveDocument: (document: WikiDocument) =>
      orFoundInPlace(
        succeeded(http.post(`${base}/wiki/save`, document)),
        async () => (await readDocument(document.filename)).content === document.content,
      ),
    // If the document is gone, the lookup gives undefined, which equals neither true nor false, so
    // a missing document does not pass for a toggled one.
    toggleDocument: ({ filename, enabled }: BexoWikiFile) =>
      orFoundInPlace(
        succeeded(http.post(`${base}/wiki/toggle`, { filename, enabled })),
        async () => (await documentNow(filename))?.enabled === enabled,
      ),
    deleteDocument: (filename: string) =>
      orFoundInPlace(
        succeeded(http.delete(documentPath(filename))),
        async () => !(await hasDocument(filename)),
      ),
    // In place if no chat in the list has this id, which holds for an empty list too.
    deleteChat: (chatId: string) =>
      orFoundInPlace(succeeded(http.delete(chatPath(chatId))), async () =>
        (await readNow(chats)).every(({ id }) => id !== chatId),
      ),
    analyzeChat: (chatId: string) => succeeded(http.post(base + apiPath`/crm/analyze/${chatId}`)),
    /** Starts the analysis without waiting for it, so any answer but a refusal counts as success. */
    analyzeAll: async () => {
      const answer = await http.post<Answer>(`${base}/crm/analyze-batch`)
      if (answer?.success === false) throw new AgentRefusal()
    },
    generateRules: () => succeeded(http.post(`${base}/crm/generate-rules`)),
    simulate: (message: string) =>
      succeeded<{ message: string }>(http.post(`${base}/simulate`, { message })),
  }
}

export interface WikiDocument {
  filename: string
  content: string
}

/**
 * Takes its type from what agentOf returns, so a member added there reaches the cards without a
 * second declaration.
 */
export interface AgentProps {
  agent: ReturnType<typeof agentOf>
}
