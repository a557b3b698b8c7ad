/*
 * Shows the fields for a withdrawal together with what it costs and pays out. As in PurchaseForm,
 * the values belong to the owner: a keystroke goes up through onChange, comes back in form, and
 * figuresOf works out every figure from it again. The minimum of 100 is only told to the learner
 * here; refusalOf enforces it when the request is sent.
 */
import { formatAmount, formatFires } from '@/core/format'
import { Notice } from '@/ui/Badge'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { Figures } from '@/ui/Figures'
import type { WalletFormProps } from './PurchaseForm'
import { figuresOf } from './walletPractice'

/** Practises taking Fires out as bolívares or dollars. */
export function WithdrawalForm({ form, onChange }: WalletFormProps) {
  // The fee is added to the amount rather than taken from the payout. For 1000 Fires the fee is 50
  // and the total 1050, while the payout is 10 USD or 400 Bs. The two amount fields share
  // form.amount, so both follow whichever is edited.
  const { amount, fee, total, usd, bs } = figuresOf('redeem', form)
  // Decides whether the last field asks for a wallet or a bank. The wallet address goes into
  // form.hash, which holds the transaction's hash in a purchase. Switching hides one of the two
  // without clearing it, so its text is there again on the way back. In bolívares the payout shows
  // dashes until the amount is above zero.
  const isUsdt = form.method === 'usdt'
  return (
    <>
      <MoneyField
        label="Monto de fuegos"
        placeholder="Minimo 100"
        sign="🔥"
        decimals={0}
        value={form.amount}
        onChange={(next) => onChange({ amount: next })}
      />
      {amount > 0 && (
        <Figures
          figures={[
            { label: 'Monto neto', value: formatAmount(amount) },
            { label: 'Comision (5%)', value: `+${formatAmount(fee)}` },
            { label: 'Total a deducir', value: formatAmount(total), isTotal: true },
          ]}
        />
      )}
      <MoneyField
        label="Cantidad de Fuegos *"
        placeholder="Ej: 1000"
        sign="🔥"
        decimals={0}
        hint={isUsdt ? 'Mínimo: 100 fuegos (retiro en USD)' : 'Mínimo: 100 fuegos'}
        value={form.amount}
        onChange={(next) => onChange({ amount: next })}
      />
      <Figures
        figures={[
          { label: 'Cantidad a retirar:', value: formatFires(amount) },
          { label: 'Comisión plataforma (5%):', value: formatFires(fee) },
          { label: 'Total a deducir:', value: formatFires(total), isTotal: true },
        ]}
      />
      <SegmentedChoice
        label="Forma de retiro"
        isLabelHidden
        value={form.method}
        onChange={(method) => onChange({ method })}
        options={[
          { value: 'bs', label: 'Bolívares (Bs)' },
          { value: 'usdt', label: 'USDT (TRON)' },
        ]}
      />
      <TextField
        label="Cédula"
        autoComplete="off"
        value={form.cedula}
        onChange={(cedula) => onChange({ cedula })}
      />
      <TextField
        label="Teléfono"
        type="tel"
        autoComplete="off"
        placeholder="+58412..."
        value={form.phone}
        onChange={(phone) => onChange({ phone })}
      />
      {isUsdt ? (
        <TextField
          label="Wallet Address (TRC-20)"
          autoComplete="off"
          placeholder="TL..."
          value={form.hash}
          onChange={(hash) => onChange({ hash })}
        />
      ) : (
        <TextField
          label="Banco"
          autoComplete="off"
          placeholder="Banco de Venezuela"
          value={form.bank}
          onChange={(bank) => onChange({ bank })}
        />
      )}
      <Notice>
        {isUsdt
          ? `Recibirás aproximadamente ${formatAmount(usd)} USD. La tasa es 1 USD ≈ 100 🔥.`
          : `Recibirás ${amount > 0 ? formatAmount(bs) : '---'} Bs. Tasa referencial.`}{' '}
        El proceso puede tardar hasta 48 horas hábiles.
      </Notice>
    </>
  )
}
