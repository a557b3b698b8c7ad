import { useQuery } from '@tanstack/react-query'
import type { WireId } from '@/core/wire'
import { agentOf } from '../agent/agentOf'

/** Names the agent's documents with data that the store has replaced. They are read only after a change. */
export function OutdatedDocuments({
  storeId,
  before,
  isLeftIn,
}: {
  storeId: WireId
  before: string
  isLeftIn: (text: string) => boolean
}) {
  const { data } = useQuery({ ...agentOf(storeId).knowledge, enabled: isLeftIn(before) })
  const outdated = data?.filter(({ content }) => isLeftIn(content)) ?? []
  return (
    outdated.length > 0 && (
      <p className="text-note wrap-anywhere text-coin">
        Tu agente aún da los datos de antes. Cámbialos en «Base de Conocimiento»:{' '}
        {outdated.map(({ filename }) => filename).join(', ')}.
      </p>
    )
  )
}
