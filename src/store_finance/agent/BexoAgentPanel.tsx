/*
 * Stacks the cards for one store's agent. The status, learning, knowledge and chat cards share an
 * agent object made from the store's id and do their reads and calls through it. The personality
 * card works on the store record instead: it edits two fields of the settings form it is given,
 * and can save them by themselves through a store update.
 */
import { useQuery } from '@tanstack/react-query'
import { ExternalLink } from 'lucide-react'
import { AGENT_CRM_URL } from '@/core/settings'
import type { WireId } from '@/core/wire'
import type { Store } from '@/store/records'
import { Badge } from '@/ui/Badge'
import { Button, buttonClass } from '@/ui/Button'
import { TextArea } from '@/ui/fields/TextField'
import { TitledCard } from '@/ui/TitledCard'
import { agentTextsOf, settingsValuesOf } from '../settings/settingsValues'
import { type SettingsCardProps, useStoreUpdate } from '../settings/useSettingsForm'
import { agentOf, type AgentProps } from './agentOf'
import { ChatSimulator } from './ChatSimulator'
import { KnowledgeCard } from './KnowledgeCard'
import { LearningCard } from './LearningCard'

type Props = SettingsCardProps & { store: Store }

/** The controls of the agent that answers a store's customers on WhatsApp. */
export function BexoAgentPanel({ store, form }: Props) {
  // Made again on each render, which costs little: it builds paths, options and functions, and
  // sends nothing by itself. Cached answers are found by query key, so a new object still meets
  // the same data.
  const agent = agentOf(store.id)
  return (
    <>
      <StatusCard agent={agent} storeId={store.id} />
      <PersonalityCard store={store} form={form} />
      <LearningCard agent={agent} />
      <KnowledgeCard agent={agent} />
      <ChatSimulator agent={agent} />
    </>
  )
}

function StatusCard({ agent, storeId }: AgentProps & { storeId: WireId }) {
  // Its isRefetching is true while a status already read is being read again, not during the first
  // load, so the refresh button does not look busy when the card first appears.
  const status = useQuery(agent.status)
  // A query keeps its last data after a failed refetch, so isError is tested first; otherwise an
  // earlier 'open' would still show as linked. During the first load there is no data, and the
  // badge reads as disconnected.
  const isLinked = !status.isError && status.data?.waState === 'open'
  // Holds the number just while linked, so a number reported along with another state is not
  // shown.
  const phone = isLinked && status.data?.waPhoneNumber
  return (
    <TitledCard
      title="Agente de IA (BexoHalvex)"
      beside={
        <Badge tone={isLinked ? 'good' : 'bad'}>
          {isLinked ? '✓ Agente Vinculado' : '⚡ Desconectado'}
        </Badge>
      }
      note="Vincular tu tienda a tu WhatsApp inteligente te permite automatizar la atención a clientes, catalogar pedidos y responder preguntas recurrentes."
    >
      {phone && <p className="font-semibold">+{phone}</p>}
      <div className="flex flex-wrap items-center gap-2">
        {AGENT_CRM_URL ? (
          <a
            href={`${AGENT_CRM_URL}/?storeId=${encodeURIComponent(storeId)}`}
            target="_blank"
            rel="noopener noreferrer"
            className={buttonClass({ look: 'quiet', size: 'small' })}
          >
            <ExternalLink />
            Abrir Halvex (CRM)
          </a>
        ) : (
          <p className="text-note text-soft">El CRM no está disponible.</p>
        )}
        <Button
          look="quiet"
          size="small"
          isBusy={status.isRefetching}
          onClick={() => void status.refetch()}
        >
          Refrescar Estado
        </Button>
      </div>
    </TitledCard>
  )
}

/** The agent's two texts. They are part of the settings form, whose button saves them too. */
function PersonalityCard({ store, form }: Props) {
  // On save, the values of the store record passed in as today are laid down first and the form's
  // changes over them. If the changes hold just a new publicInfo, the merged values have that text
  // and today's agentPrompt, so an untouched prompt is not sent back from an older copy. Since
  // agentTextsOf makes the update from the merged values, edits in other cards are not what this
  // button is for.
  const save = useStoreUpdate(store, {
    success: 'Personalidad e Información guardada correctamente',
    failure: 'Error al guardar la información',
  })
  return (
    <TitledCard title="Personalidad e Información">
      <TextArea
        label="Información Pública de la Tienda (Horarios, Métodos de Pago, etc.)"
        placeholder="Escribe la información pública de tu tienda que el agente usará para responder a los clientes..."
        {...form.field('publicInfo')}
      />
      <TextArea
        label="Prompt / Personalidad del Agente (Instrucciones de comportamiento)"
        placeholder="Escribe el comportamiento del bot (Ej. 'Eres un agente de ventas amable. Háblales de tú a los clientes...')"
        {...form.field('agentPrompt')}
      />
      <Button
        look="quiet"
        isBusy={save.isRunning}
        onClick={() =>
          void save.run((today) => agentTextsOf({ ...settingsValuesOf(today), ...form.changes }))
        }
      >
        {save.isRunning ? 'Guardando...' : '💾 Guardar Información'}
      </Button>
    </TitledCard>
  )
}
