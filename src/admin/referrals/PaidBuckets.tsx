/*
 * Shows the commissions waiting in each bucket and lets an admin pay them out one bucket at a
 * time. The read fills the header and the table; the table's rows start the `release` step, which
 * is described once here by its question, id, request and messages. OpenOutcome gets the same
 * step, so table and notice speak of one operation.
 */
import { useQuery } from '@tanstack/react-query'
import { formatAmount } from '@/core/format'
import { asText, wireRecord } from '@/core/kept'
import { http } from '@/core/net/http'
import { toNumber } from '@/core/numbers'
import { OpenOutcome } from '@/core/writes/OpenOutcome'
import { TitledCard } from '@/ui/TitledCard'
import type { BucketGroup, PaidBucket } from '../referralRecords'
import { labelOfBucket } from './labels'
import { referralQueries } from './queries'
import { useSettlement } from './useSettlement'
import { WaitingTable } from './WaitingTable'

/**
 * Used for the question, the notice and the table alike, so a bucket has the same name in all
 * three. It needs `role_bucket` alone, the one field listed in the step's `group` record.
 */
const nameOf = ({ role_bucket }: BucketGroup) => labelOfBucket(role_bucket)

/** The second step: pays each line's share of the pool to its people. */
export function PaidBuckets() {
  const read = useQuery(referralQueries.buckets)
  const release = useSettlement({
    name: 'release-bucket',
    group: wireRecord<BucketGroup>({ role_bucket: asText }),
    // Takes the whole row, since the amount and currency quoted to the admin come from the table's
    // data and aren't part of the request.
    question: (group: BucketGroup) =>
      `¿Distribuir comisiones de ${nameOf(group)}?\n` +
      `Monto: ${formatAmount(group.total_pending)} ${group.currency}`,
    // The time in milliseconds sets apart two payments of the same bucket: "directo" at
    // 1700000000000 gives "release_bucket_directo_1700000000000".
    newId: ({ role_bucket }) => `release_bucket_${role_bucket}_${Date.now()}`,
    send: ({ role_bucket }, client_operation_id) =>
      http.post<PaidBucket>('/api/referrals/settlements/buckets/release', {
        role_bucket,
        client_operation_id,
      }),
    // Reports the amount settled according to the answer, not the pending amount from the
    // question. A missing `payouts_failed` counts as 0 and adds nothing; 2 adds " | Fallidos: 2".
    success: ({ role_bucket, settled_amount_fires, payouts_failed = 0 }) =>
      `Bucket ${role_bucket} liberado: ${formatAmount(settled_amount_fires)} fuegos` +
      (payouts_failed > 0 ? ` | Fallidos: ${payouts_failed}` : ''),
    failure: 'Error al liberar comisiones del bucket',
  })
  const { data } = read
  return (
    <TitledCard
      title="Liberación por líneas (buckets)"
      note={`Pool tarvoqor_commissions: ${data ? formatAmount(data.pool_balance) : '-'} fuegos disponibles`}
      beside={
        data && (
          <b className={toNumber(data.pool_deficit) > 0 ? 'text-coin' : 'text-good'}>
            Pendiente total: {formatAmount(data.total_pending_all)} | Deficit:{' '}
            {formatAmount(data.pool_deficit)}
          </b>
        )
      }
    >
      <OpenOutcome of={release}>{(group) => `La distribución de ${nameOf(group)}`}</OpenOutcome>
      <WaitingTable
        label="Comisiones por liberar"
        read={read}
        failure="Error al cargar líneas pendientes."
        empty="No hay comisiones pendientes por liberar en ninguna línea."
        step={release}
        nameOf={nameOf}
        names={[{ title: 'Bucket', cell: nameOf }]}
        texts={{
          ready: 'Listo',
          idle: 'Fondos insuficientes',
          action: 'Distribuir',
          busy: 'Distribuyendo...',
        }}
      />
      <p className="text-note text-soft">
        <b>Notas:</b> Cada línea representa un bucket de comisiones (mavo, tarvoqor, ruvo, directo,
        referidos). Al distribuir, el monto se descuenta de la billetera principal
        tarvoqor_commissions y se acredita a la wallet de cada usuario en esa línea. Paso 2 del
        flujo: distribución de fondos ya recaudados.
      </p>
    </TitledCard>
  )
}
