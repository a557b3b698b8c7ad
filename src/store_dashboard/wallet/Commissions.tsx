/*
 * Shows what a store owes in commissions and lets it pay the platform's part or the sellers' part.
 * Both buttons go through `pay`, which posts the payment and, if the answer is lost, compares the
 * debt before and after to tell whether the money went through. The figures come from the wallet
 * that the parent passes in, while that comparison reads the wallet afresh.
 */
import { Landmark, Users } from 'lucide-react'
import { formatAmount, formatFires } from '@/core/format'
import { http } from '@/core/net/http'
import { toCents } from '@/core/numbers'
import type { WireId, WireNumber } from '@/core/wire'
import { orFoundInPlace } from '@/core/writes/orFoundInPlace'
import { readNow } from '@/core/writes/storedNow'
import { useWrite } from '@/core/writes/useWrite'
import { type StoreWallet, storeWalletQueries } from '@/store/money/storeWallet'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Figures } from '@/ui/Figures'
import { walletPath } from './useWalletActions'
import { availableToOwners, owesCommission } from './walletRules'

export function Commissions({ storeId, wallet }: { storeId: WireId; wallet: StoreWallet }) {
  // After a lost answer the debt is checked: if "failed" were wrong, sellers would be paid again in cash.
  const pay = (action: string, part: 'platform' | 'sellers') => {
    // The part completes the field's name: 'sellers' reads `fires_commission_payable_sellers`.
    // Both debts go through this one function, so they are compared in the same unit, cents.
    const owedIn = ({ store }: StoreWallet) => toCents(store?.[`fires_commission_payable_${part}`])
    // Must be taken before the request is sent: it is the mark that the later reading is held
    // against.
    const owed = owedIn(wallet)
    return orFoundInPlace(
      http.post<{ seller_commissions_paid?: WireNumber } | undefined>(
        walletPath(storeId, action),
        {},
      ),
      async () => {
        // Any fall in the debt counts as paid. With 1250 cents owed before and 0 left, the result
        // is 12.5 fuegos, in the shape of the server's own answer, so the success message needn't
        // know which of the two it got. An unchanged debt gives false, which means that no payment
        // was found.
        const left = owedIn(await readNow(storeWalletQueries.wallet(storeId)))
        return left < owed && { seller_commissions_paid: (owed - left) / 100 }
      },
    )
  }
  // The platform's message is fixed, so the amount that `pay` may work out goes unused here.
  const toPlatform = useWrite({
    send: () => pay('pay-commissions', 'platform'),
    movesMoney: true,
    success: 'Comisiones pagadas',
    failure: 'Error al pagar comisiones',
  })
  // Has its own write, so each button shows only its own payment as running.
  const toSellers = useWrite({
    send: () => pay('pay-seller-commissions', 'sellers'),
    movesMoney: true,
    // The answer may be undefined, as the request's type allows an empty one, hence the optional
    // access.
    success: (answer) =>
      `Comisiones de vendedores pagadas: ${formatAmount(answer?.seller_commissions_paid)} fuegos`,
    failure: 'Error al pagar comisiones de vendedores',
  })
  // The default covers a missing store as well as a missing field. Null hides the block of
  // figures, whereas a total of 0 still shows it.
  const {
    fires_commission_payable: total = null,
    fires_commission_payable_platform: platform,
    fires_commission_payable_sellers: sellers,
    fires_payable_drivers: fares,
  } = wallet.store ?? {}
  // One condition rules the warning and both buttons, so they can't disagree about whether a
  // commission is due.
  const owes = owesCommission(wallet)

  return (
    <div className="grid gap-3 [&_dd]:whitespace-nowrap">
      {total !== null && (
        <Figures
          figures={[
            { label: 'Comisión TarvoQOR (Plataforma)', value: formatFires(platform) },
            { label: 'Comisión Personal (Vendedores/Gerentes)', value: formatFires(sellers) },
            { label: 'Total Comisión Pendiente', value: formatFires(total) },
            ...(toCents(fares) > 0
              ? [{ label: 'Entregas por pagar', value: formatFires(fares) }]
              : []),
            {
              label: 'Disponible para dueño (🔥)',
              value: formatAmount(availableToOwners(wallet)),
              isTotal: true,
            },
          ]}
        />
      )}
      {owes && (
        <Notice tone="warning">
          Para poder retirar o solicitar retiros externos debes pagar la comisión pendiente.
        </Notice>
      )}
      <div className="flex flex-wrap gap-2 *:grow">
        <Button
          look="quiet"
          size="small"
          icon={<Landmark />}
          title="Paga comisiones de plataforma (van al pool de referidos)"
          disabled={!owes}
          isBusy={toPlatform.isRunning}
          onClick={() => void toPlatform.run()}
        >
          Pagar comisiones plataforma
        </Button>
        <Button
          look="quiet"
          size="small"
          icon={<Users />}
          title="Paga comisiones internas a vendedores/gerentes directamente"
          disabled={!owes}
          isBusy={toSellers.isRunning}
          onClick={() => void toSellers.run()}
        >
          Pagar al personal
        </Button>
      </div>
    </div>
  )
}
