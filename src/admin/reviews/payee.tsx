import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatCount, withAside } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import { useAuth } from '@/core/session/session'
import { digitsOf } from '@/core/typedNumbers'
import type { Redemption, Taken } from '../reviewRecords'
import { type Fact, inFours, paymentIn, Remark } from './ReviewCard'

/** The amount in Fires. Decimals are shown only if there are any. */
export const amountOf = ({ fires_amount: fires }: Redemption) =>
  `${String(fires).includes('.') ? formatAmount(fires) : formatCount(fires)} 🔥`

export const paymentOf = (to: Redemption) =>
  paymentIn(to.payout_method === 'usdt_tron' ? 'usdt' : 'bs', to)

/** The account to pay. Data of the other method may be in the record too. */
export function payeeOf(to: Redemption): Fact[] {
  const lines: Fact[] =
    to.payout_method === 'usdt_tron'
      ? [
          ['Red:', `USDT (${to.network || 'TRON'})`],
          ['Dirección:', inFours(to.wallet_address)],
        ]
      : [
          ['Cédula:', to.cedula],
          ['Teléfono:', to.phone],
          ['Banco:', withAside(to.bank_name, to.bank_code)],
          ['Cuenta:', inFours(to.bank_account)],
        ]
  return lines.map(([label, value]) => [label, value || '-'])
}

/** Warns if the account isn't in the user's verified name. On the card, as staff may pay from there. */
export function OtherPayee({
  of: { cedula, verified_cedula: own, status, username },
}: {
  of: Redemption
}) {
  if (status !== 'pending' || !own || !cedula || digitsOf(own) === digitsOf(cedula)) return null
  return (
    <Remark title="Puede ser otra persona:" tone="bad">
      Pide el pago para {cedula}, y {username} se verificó con {own}. Pregúntale antes de pagar, por
      otro teléfono que el que escribió aquí.
    </Remark>
  )
}

/** Warns if a colleague has opened the same withdrawal, so that it isn't paid twice. */
export function OtherPayer({ among }: { among: readonly (string | null | undefined)[] }) {
  const { user } = useAuth()
  const other = among.find((name) => name && name !== user?.username)
  return (
    other && (
      <Remark title="Puede que ya esté pagado:" tone="bad">
        Abierto por {other} para pagarlo. Pregunta antes de decidir.
      </Remark>
    )
  )
}

/** Tells colleagues that this withdrawal is about to be paid, and returns who may have begun before. */
export function useTaking({ id, taken_by }: Redemption, isPaying: boolean) {
  const { data } = useQuery({
    queryKey: ['redemption-payer', id],
    enabled: isPaying,
    queryFn: () =>
      http.post<Taken>(apiPath`/api/market/redeems/${id}/take`, undefined, {
        __suppress403Toast: true,
      }),
    refetchOnMount: 'always',
    refetchInterval: untilItComes,
    // Not sent again after a lost connection: a page left open would go on claiming the withdrawal.
    refetchOnReconnect: false,
  })
  return [taken_by, data?.taken_by]
}
