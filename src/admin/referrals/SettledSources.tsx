/*
 * Shows the commissions waiting to be settled, grouped by source and operation type, and lets an
 * admin settle one group at a time. The read fills the header and the table, and the table's rows
 * start the `settle` step. That step asks for confirmation with the row's amount, posts the group
 * with an operation id and reports the totals from the answer.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount, withAside } from '@/core/format'
import { asText, wireRecord } from '@/core/kept'
import { http } from '@/core/net/http'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { Badge } from '@/ui/Badge'
import { TitledCard } from '@/ui/TitledCard'
import type { SettledSource, SourceGroup } from '../referralRecords'
import { labelOfSource } from './labels'
import { referralQueries } from './queries'
import { useSettlement } from './useSettlement'
import { WaitingTable } from './WaitingTable'

/**
 * Joins both fields because the source alone doesn't identify a group: the same source may come
 * with several operation types.
 */
const nameOf = ({ source, operation_type }: SourceGroup) =>
  withAside(labelOfSource(source), operation_type)

/** The first step: moves the commissions of each source into the pool. */
export function SettledSources() {
  const read = useQuery(referralQueries.sources)
  // `group` lists the two fields that the name, the id and the request depend on. A further field
  // used by any of these has to be added to it as well.
  const settle = useSettlement({
    name: 'settle-source',
    group: wireRecord<SourceGroup>({ source: asText, operation_type: asText }),
    // The amount is the one in the row when the question is asked. It isn't sent, so the result
    // message may quote another figure.
    question: (group: SourceGroup) =>
      `¿Asentar comisiones recaudadas de ${nameOf(group)}?\n` +
      `Monto: ${formatAmount(group.total_pending)} ${group.currency}`,
    // Source "a" with type "b" at 1700000000000 gives "settle_a_b_1700000000000". The time keeps a
    // later settlement of the same group from reusing the id.
    newId: ({ source, operation_type }) => `settle_${source}_${operation_type}_${Date.now()}`,
    send: ({ source, operation_type }, client_operation_id) =>
      http.post<SettledSource>('/api/referrals/settlements/release', {
        source,
        operation_type,
        client_operation_id,
      }),
    // Two figures from the answer: the total settled, and the part reserved in the pool, which is
    // shown with a plus sign.
    success: ({ total_amount_fires, pool_reserved_fires }) =>
      `Comisiones asentadas: ${formatAmount(total_amount_fires)} fuegos | ` +
      `Pool +${formatAmount(pool_reserved_fires)}`,
    failure: 'Error al asentar comisiones',
  })
  const { data } = read
  // Undefined before the data arrives and false for an empty list, so the warning badge needs at
  // least one group that can't be settled.
  const hasIdleSource = data?.groups?.some(({ can_settle }) => !can_settle)
  return (
    <TitledCard
      title="Paso 1: Asentar y recaudar por fuente"
      note={`Pool tarvoqor_commissions actual: ${data ? formatAmount(data.pool_balance) : '-'} fuegos`}
      beside={
        data && (
          <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
            {hasIdleSource && <Badge tone="warning">⚠️ Hay fuentes sin monto pendiente</Badge>}
            <span className="text-soft">
              Por recaudar/asentar:{' '}
              <b className="text-good">{formatAmount(data.total_pending_all)}</b>
            </span>
          </div>
        )
      }
    >
      <OpenOutcome of={settle}>{(group) => `El asentamiento de ${nameOf(group)}`}</OpenOutcome>
      <WaitingTable
        label="Comisiones por asentar"
        read={read}
        failure="Error al cargar asentamientos pendientes."
        empty="No hay comisiones pendientes de asentar."
        step={settle}
        nameOf={nameOf}
        names={[
          {
            title: 'Fuente',
            // The label replaces the raw source, which stays available as the tooltip.
            cell: ({ source }) => <span title={source}>{labelOfSource(source)}</span>,
          },
          { title: 'Operación', cell: ({ operation_type }) => operation_type },
        ]}
        texts={{
          ready: '✓ Listo para asentar',
          idle: '⚠️ Sin monto',
          action: 'Asentar',
          busy: 'Asentando...',
        }}
      />
      <p className="text-note text-soft">
        <b>Notas:</b> Tienda = comisiones de órdenes de compra. Transporte = comisiones de viajes.
        Bingo/Rifas = comisiones de salas de juego. Retiros = comisiones de retiros del mercado.
        Transferencias = comisiones de transferencias entre usuarios. Al asentar, se registra
        formalmente la recaudación de esa fuente. Las comisiones quedan disponibles para
        distribución por líneas en el Paso 2.
      </p>
    </TitledCard>
  )
}
