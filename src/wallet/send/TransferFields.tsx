/*
 * Collects the destination and amount of a transfer and lets the user continue once both pass
 * their checks. The parent owns the form: an edit goes up through `onChange` as a new object, and
 * the cost and the wallet's owner come back down as props. Errors are worked out on each render
 * and handed to `useShownErrors`, which the fields ask for the text to show.
 */
import type { ReactNode, SubmitEvent } from 'react'
import { formatFires } from '@/core/format'
import { useBalance } from '@/core/money/balance'
import { useBalanceName } from '@/core/money/WhoseBalance'
import { toNumber } from '@/core/numbers'
import { useShownErrors } from '@/core/writes/useShownErrors'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { Figures } from '@/ui/Figures'
import type { WalletLookup } from '../records'
import { DestinationField } from './DestinationField'
import {
  destinationError,
  transferAmountError,
  type TransferCost,
  type TransferForm,
} from './transfer'

export function TransferFields({
  form,
  cost,
  lookup,
  isUnanswered,
  isHeld,
  onChange,
  onContinue,
  children,
}: {
  form: TransferForm
  /**
   * The total, not the bare amount, is compared with the balance: 104.99 Fires aren't enough to
   * send 100 with a fee of 5.
   */
  cost: TransferCost
  lookup: WalletLookup | undefined
  isUnanswered: boolean
  /** Whether an earlier transfer must be settled first. */
  isHeld: boolean
  onChange: (form: TransferForm) => void
  onContinue: () => void
  children: ReactNode
}) {
  const { fires: balance } = useBalance()
  const balanceName = useBalanceName('Balance disponible')
  // The keys must be those of the form, because `set` uses one name for both the value and its
  // error.
  const errors = useShownErrors({
    to_wallet_id: destinationError(form.to_wallet_id),
    // The money of a transfer without an answer may have left already, so the balance isn't checked.
    amount: transferAmountError(form.amount, cost.total, isUnanswered ? null : balance),
  })
  // Makes the change handler for one field. The other field is copied from the form of this
  // render, and the edited field's error is hidden, as it was about the old text.
  const set = (field: keyof TransferForm) => (text: string) => {
    onChange({ ...form, [field]: text })
    errors.hide(field)
  }
  // The browser's own submission would load a new page, so it is stopped. A disabled submit button
  // also blocks Enter in a field, so `isHeld` covers both ways of submitting.
  const submit = (event: SubmitEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (errors.check(event.currentTarget)) onContinue()
  }

  return (
    <form noValidate onSubmit={submit} className="grid gap-5">
      {children}
      <DestinationField
        value={form.to_wallet_id}
        onChange={set('to_wallet_id')}
        error={errors.errorOf('to_wallet_id')}
        lookup={lookup}
      />
      <div className="grid gap-1.5">
        <MoneyField
          name="amount"
          label="Cantidad de Fuegos"
          placeholder="1 - 10,000"
          sign="🔥"
          value={form.amount}
          onChange={set('amount')}
          error={errors.errorOf('amount')}
        />
        <p className="text-note text-faint">
          {balanceName}: {formatFires(balance)}
        </p>
      </div>
      {toNumber(form.amount) > 0 && (
        <Figures
          figures={[
            { label: 'Monto a enviar:', value: formatFires(form.amount) },
            { label: cost.feeLabel, value: formatFires(cost.fee) },
            { label: 'Total a descontar:', value: formatFires(cost.total), isTotal: true },
          ]}
        />
      )}
      <Button type="submit" isWide disabled={isHeld}>
        Continuar
      </Button>
    </form>
  )
}
