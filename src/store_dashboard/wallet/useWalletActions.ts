import { formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import type { WireId, WireNumber } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { readNow, useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import { useOperation } from '@/core/writes/useOperation'
import {
  type ExternalWithdrawalRequest,
  type OwnerDepositRequest,
  type OwnerWithdrawalRequest,
  type StoreWallet,
  storeWalletQueries,
} from '@/store/money/storeWallet'
import type { Store } from '@/store/records'
import { toast } from '@/ui/overlays/toast'
import { isOwnerWithdrawal, owesCommission, withdrawalAmountError } from './walletRules'

export const walletPath = (storeId: WireId, action: string) =>
  apiPath`/api/store/${storeId}/wallet/${action}`

type Amounted = { id: WireId; amount_fires?: WireNumber }

/** What leaves the wallet is below zero in its movements. */
const isOfAmount = (row: Amounted, sent: { amount_fires: number }) =>
  Math.abs(toCents(row.amount_fires)) === toCents(sent.amount_fires)

export function useDeposit({ id: storeId }: Store) {
  const { fires: ownerFiresBalance } = useBalance()
  const operation = useOperation({
    name: `store-deposit:${storeId}`,
    newId: () => `store_deposit_${storeId}_${Date.now()}`,
    send: (amount_fires: number, client_operation_id) =>
      http.post<{ amount_fires?: WireNumber } | undefined>(
        walletPath(storeId, 'deposit-from-owner'),
        { amount_fires, client_operation_id } satisfies OwnerDepositRequest,
      ),
    movesMoney: true,
    success: (answer) => `Depósito enviado: ${formatFires(answer?.amount_fires)}`,
    failure: 'Error al depositar Fuegos en la tienda',
    onSuccess: (): void => form.reset(),
  })
  const isCovered = (amount: string) =>
    toCents(amount) > 0 && toCents(amount) <= toCents(ownerFiresBalance)
  const form = useForm({
    initial: { amount: '' },
    // The form is emptied by the success, which may also come later than this press.
    send: ({ amount }) => operation.run(Number(amount)).then(() => false),
    dropsWork: true,
  })
  return { form, operation, ownerFiresBalance, canSend: isCovered(form.values.amount) }
}

export function useOwnerWithdrawal({ id: storeId }: Store, wallet: StoreWallet) {
  const operation = useCheckedWrite({
    name: `store-withdrawal:${storeId}`,
    send: (request: OwnerWithdrawalRequest) =>
      http.post(walletPath(storeId, 'withdraw-to-owner'), request),
    ...byNewRow({
      read: () => readNow(storeWalletQueries.movements(storeId)),
      fits: (row, sent: OwnerWithdrawalRequest) => isOwnerWithdrawal(row) && isOfAmount(row, sent),
    }),
    movesMoney: true,
    success: 'Retiro enviado al dueño',
    failure: 'Error al retirar Fuegos',
    onSuccess: (): void => {
      toast.success('Retiro exitoso')
      form.reset()
    },
  })
  const form = useForm({
    initial: { ownerId: '', amount: '' },
    check: ({ ownerId, amount }) =>
      ownerId
        ? { amount: withdrawalAmountError(wallet, amount) }
        : { ownerId: 'Selecciona un dueño' },
    send: ({ ownerId, amount }) =>
      operation.run({ amount_fires: Number(amount), target_user_id: ownerId }).then(() => false),
    isReady: !owesCommission(wallet) && operation.open === undefined,
    dropsWork: true,
  })
  return { form, operation }
}

export function useExternalWithdrawal({ id: storeId }: Store, wallet: StoreWallet) {
  const requests = storeWalletQueries.externalWithdrawals(storeId)
  const operation = useCheckedWrite({
    name: `store-payout:${storeId}`,
    send: (request: ExternalWithdrawalRequest) =>
      http.post(walletPath(storeId, 'external-withdrawals'), request),
    ...byNewRow({ read: () => readNow(requests), fits: isOfAmount }),
    movesMoney: true,
    success: 'Solicitud creada',
    failure: 'Error creando solicitud',
    onSuccess: (): void => form.reset(),
  })
  const form = useForm({
    initial: { amount: '', bank: '', id_number: '', phone: '', account: '', notes: '' },
    check: ({ amount }) => ({ amount: toCents(amount) <= 0 && 'Monto inválido' }),
    send: async ({ amount, bank, id_number, phone, account, notes }) => {
      await operation.run({
        amount_fires: Number(amount),
        payout_details: {
          bank: bank || null,
          id_number: id_number || null,
          phone: phone || null,
          account: account || null,
          notes: notes || null,
        },
      })
      return false
    },
    isReady: !owesCommission(wallet) && operation.open === undefined,
    dropsWork: true,
  })
  return { form, operation }
}
