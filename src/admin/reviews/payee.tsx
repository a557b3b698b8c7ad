import { useQuery } from '@tanstack/react-query'
import { formatAmount, formatCount, withAside } from '@/core/format'
import { apiPath, http } from '@/core/net/http'
import { untilItComes } from '@/core/net/polling'
import { useAuth } from '@/core/session/session'
import { digitsOf } from '@/core/typedNumbers'
import type { Redemption, Taken } from '../reviewRecords'
import { type Fact, inFours, paymentIn, Remark } from './ReviewCard'

/** Cents show when they came. */
export const amountOf = ({ fires_amount: fires }: Redemption) =>
  `${String(fires).includes('.') ? formatAmount(fires) : formatCount(fires)} 🔥`

export const paymentOf = (to: Redemption) =>
  paymentIn(to.payout_method === 'usdt_tron' ? 'usdt' : 'bs', to)

/** Where the money has to go. The data of the other method may have travelled along. */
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

/** Said on the card: it is paid before anybody opens the dialog. */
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

/** Two who go through the same list would each pay at a bank before either says so. */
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

/** Tells colleagues that somebody is about to pay it, also on a bad line; gives who may have been faster. */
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
    // A page that is left open would keep its colleagues from giving it back, with each new line.
    refetchOnReconnect: false,
  })
  return [taken_by, data?.taken_by]
}
