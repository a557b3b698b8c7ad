/*
 * Three hooks that move money into and out of a store's wallet: a deposit by the owner, a
 * withdrawal to an owner, and a request for an outside payout. Each pairs a form with a write, and
 * the two point at each other: sending the form runs the write, and the write's success resets the
 * form. Both the write's name and the request path carry the store's id. The two ways out are
 * closed while the store owes commission, and every one of the three forms waits while its write
 * is still open.
 */
import { formatFires } from '@/core/format'
import { asNumber, asText, record, wireRecord } from '@/core/kept'
import { useBalance } from '@/core/money/balance'
import { apiPath, http } from '@/core/net/http'
import { appQueryClient } from '@/core/net/queryClient'
import { toCents } from '@/core/numbers'
import { sameId, type WireId, type WireNumber } from '@/core/wire'
import { byNewRow } from '@/core/writes/byNewRow'
import { doneWith } from '@/core/writes/doneWith'
import { readNow } from '@/core/writes/storedNow'
import { useCheckedWrite } from '@/core/writes/useCheckedWrite'
import { useForm } from '@/core/writes/useForm'
import { useKeptForm } from '@/core/writes/useKeptForm'
import { AN_HOUR_MS } from '@/core/writes/useKeptWork'
import { useOperation } from '@/core/writes/useOperation'
import {
  type ExternalWithdrawalRequest,
  type OwnerDepositRequest,
  type OwnerWithdrawalRequest,
  type StoreWallet,
  storeWalletQueries,
} from '@/store/money/storeWallet'
import type { Store } from '@/store/records'
import { catalogueOf } from '@/store/storeBySlug'
import { storeQueries } from '@/store/storeQueries'
import { toast } from '@/ui/overlays/toast'
import { isOwnerWithdrawal, owesCommission, withdrawalAmountError } from './walletRules'

export const walletPath = (storeId: WireId, action: string) =>
  apiPath`/api/store/${storeId}/wallet/${action}`

/**
 * The least a row needs to be compared with a sent amount, so that wallet movements and payout
 * requests can share one test.
 */
type Amounted = { id: WireId; amount_fires?: WireNumber }

/** Whether a movement has the sent amount. Amounts that leave the wallet are negative there. */
const isOfAmount = (row: Amounted, sent: { amount_fires: number }) =>
  Math.abs(toCents(row.amount_fires)) === toCents(sent.amount_fires)

/** The reads to refresh: the wallet's balance also decides whether the store offers deliveries. */
const effectsOn = ({ slug }: Store) => ({
  refreshes: [storeQueries.owner(slug).queryKey, catalogueOf(slug)] as const,
  movesMoney: true as const,
})

/**
 * Sends Fuegos from the owner's own balance to the store. The amount typed is text; it becomes a
 * number only when the form is sent, and is compared in cents before that.
 */
export function useDeposit(store: Store) {
  const { id: storeId } = store
  const { fires: ownerFiresBalance } = useBalance()
  const operation = useOperation({
    name: `store-deposit:${storeId}`,
    input: asNumber,
    // The millisecond is part of the id, so a later deposit of the same amount gets an id of its
    // own. The id goes out in the body as client_operation_id.
    newId: () => `store_deposit_${storeId}_${Date.now()}`,
    send: (amount_fires: number, client_operation_id) =>
      http.post<{ amount_fires?: WireNumber } | undefined>(
        walletPath(storeId, 'deposit-from-owner'),
        { amount_fires, client_operation_id } satisfies OwnerDepositRequest,
      ),
    ...effectsOn(store),
    // The amount shown is the one in the answer, not the one typed.
    success: (answer) => `Depósito enviado: ${formatFires(answer?.amount_fires)}`,
    failure: 'Error al depositar Fuegos en la tienda',
    // `form` is declared further down, which works because this runs only after a send. The
    // written `void` keeps TypeScript from having to infer the operation's type from the form's,
    // and the form's from the operation's.
    onSuccess: (): void => form.reset(),
  })
  // With a balance of 20, "20" passes as 2000 <= 2000, "20.01" fails as 2001 > 2000, and "0" fails
  // the first test.
  const isCovered = (amount: string) =>
    toCents(amount) > 0 && toCents(amount) <= toCents(ownerFiresBalance)
  const form = useForm({
    initial: { amount: '' },
    // The form isn't emptied here, but by the operation once that succeeds, which may be later.
    send: ({ amount }) => operation.run(Number(amount)).then(() => false),
    dropsWork: true,
  })
  return {
    form,
    operation,
    ownerFiresBalance,
    // While an operation is open, no other amount can be sent: the open one would be sent first.
    canSend: operation.open === undefined && isCovered(form.values.amount),
  }
}

/**
 * Pays a chosen owner out of the store's wallet. The wallet passed in decides whether the form is
 * ready and how much it accepts, so it has to be the one on screen.
 */
export function useOwnerWithdrawal(store: Store, wallet: StoreWallet) {
  const { id: storeId } = store
  const operation = useCheckedWrite({
    name: `store-withdrawal:${storeId}`,
    input: record<OwnerWithdrawalRequest>({ amount_fires: asNumber, target_user_id: asText }),
    send: (request: OwnerWithdrawalRequest) =>
      http.post(walletPath(storeId, 'withdraw-to-owner'), request),
    ...byNewRow({
      read: () => readNow(storeWalletQueries.movements(storeId)),
      // The amount alone isn't enough here, as a sale of the same size is also a movement. A sent
      // 12.5 fits an owner withdrawal of -12.5, since both come to 1250 cents.
      fits: (row, sent: OwnerWithdrawalRequest) => isOwnerWithdrawal(row) && isOfAmount(row, sent),
    }),
    ...effectsOn(store),
    success: (_, { amount_fires, target_user_id }) => {
      // Taken from the cache without asking the server. If the staff were never read, or the owner
      // isn't among them, the name is undefined and the message is built without it.
      const staff = appQueryClient.getQueryData(storeQueries.staff(storeId).queryKey)
      const owner = staff?.find(({ user_id }) => sameId(user_id, target_user_id))
      const name = owner?.user_name || owner?.username
      return doneWith('Retiro enviado al dueño', name, formatFires(amount_fires))
    },
    failure: 'Error al retirar Fuegos',
    onSuccess: (): void => {
      toast.success('Retiro exitoso')
      form.reset()
    },
  })
  const form = useForm({
    initial: { ownerId: '', amount: '' },
    // The owner comes first: with none chosen, the amount isn't checked yet and only the owner's
    // field gets an error.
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

/**
 * Asks for a payout outside the platform. The request is looked for among the store's external
 * withdrawals, not its movements, and is matched by its amount.
 */
export function useExternalWithdrawal(store: Store, wallet: StoreWallet) {
  const { id: storeId } = store
  const requests = storeWalletQueries.externalWithdrawals(storeId)
  const operation = useCheckedWrite({
    name: `store-payout:${storeId}`,
    input: wireRecord<ExternalWithdrawalRequest>({ amount_fires: asNumber }),
    send: (request: ExternalWithdrawalRequest) =>
      http.post(walletPath(storeId, 'external-withdrawals'), request),
    ...byNewRow({ read: () => readNow(requests), fits: isOfAmount }),
    ...effectsOn(store),
    success: 'Solicitud creada',
    failure: 'Error creando solicitud',
    onSuccess: (): void => form.reset(),
  })
  // The draft is kept under a key holding the store's id, so one store's bank details don't turn
  // up in another store's form.
  const form = useKeptForm({
    keptAs: `store-payout:${storeId}`,
    lastsMs: AN_HOUR_MS,
    initial: { amount: '', bank: '', id_number: '', phone: '', account: '', notes: '' },
    // Only the amount is required. A valid one gives `false`, which stands for no error.
    check: ({ amount }) => ({ amount: toCents(amount) <= 0 && 'Monto inválido' }),
    send: async ({ amount, bank, id_number, phone, account, notes }) => {
      // Details left blank go out as null, not as empty text. As in the deposit, the form returns
      // false and leaves the reset to the write's success.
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
