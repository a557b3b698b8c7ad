/*
 * Offers three tasks: to see the conversations, to analyze them all and to generate a document of
 * rules. Each is a hook result with run and isRunning, so one table of labels and tasks draws the
 * three buttons. Seeing the conversations is a task too, because their list is fetched before the
 * dialog opens.
 */
import { useQueryClient } from '@tanstack/react-query'
import { PiledDialog, useDialogPile } from '@/core/screens/dialogPile'
import { useWrite } from '@/core/writes/useWrite'
import { Button } from '@/ui/Button'
import { TitledCard } from '@/ui/TitledCard'
import type { AgentProps } from './agentOf'
import { ConversationsDialog } from './ConversationsDialog'
import { useLongTask } from './useLongTask'

export function LearningCard({ agent }: AgentProps) {
  const queryClient = useQueryClient()
  const dialogs = useDialogPile<{ conversations: void }>()
  const showChats = useWrite({
    // A staleTime of 0 makes fetchQuery ask the agent even if a list is cached. The result is
    // stored under the key that the dialog reads.
    send: () => queryClient.fetchQuery({ ...agent.chats, staleTime: 0 }),
    refreshes: { nothingBecause: 'it only reads' },
    failure: 'No se pudo cargar la lista de conversaciones',
    // Runs after the list has arrived, so a failed read gives its error text and no dialog.
    onSuccess: () => dialogs.open('conversations'),
  })
  const analyzeAll = useLongTask({
    id: 'batch',
    send: agent.analyzeAll,
    refreshes: { nothingBecause: 'the analysis runs after the answer' },
    waiting: 'Iniciando análisis por lote...',
    success: 'Análisis por lote iniciado. La wiki se actualizará pronto.',
    failure: 'Error al iniciar análisis por lote',
  })
  const generateRules = useLongTask({
    id: 'rules',
    send: agent.generateRules,
    refreshes: [agent.documents.queryKey],
    waiting: 'Generando documento de entrenamiento...',
    success: 'Documento generado exitosamente',
    refused: 'Error al generar el documento',
    failure: 'Error de red al generar documento',
  })
  // The const assertion keeps each pair a tuple. Without it the entries would be typed as arrays
  // of text or task, and task.run would not compile.
  const tasks = [
    ['👥 Ver Conversaciones', showChats],
    ['🚀 Analizar Todos (Lote)', analyzeAll],
    ['⚙️ Generar Documento de Reglas', generateRules],
  ] as const
  return (
    <TitledCard
      title="🧠 Motor de Aprendizaje"
      note="Analiza conversaciones y genera contexto persistente en la Wiki. Bexo aprende el tono, objeciones y preferencias."
    >
      <div className="flex flex-wrap gap-2">
        {tasks.map(([label, task]) => (
          <Button
            key={label}
            look="quiet"
            size="small"
            isBusy={task.isRunning}
            onClick={() => void task.run()}
          >
            {label}
          </Button>
        ))}
      </div>
      <PiledDialog of={dialogs} name="conversations">
        {(control) => <ConversationsDialog {...control} agent={agent} />}
      </PiledDialog>
    </TitledCard>
  )
}
