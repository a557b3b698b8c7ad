/*
 * Draws the payout part of the withdrawal form as controlled inputs: values come from `form`, and
 * an edit goes up through `onChange` as a partial with only the fields it touched. `payout_method`
 * decides whether a bank or a wallet address is asked for.
 */
import { bankNameOf, PAYOUT_BANK_OPTIONS } from '@/core/money/banks'
import { SelectField } from '@/ui/fields/SelectField'
import { TextField } from '@/ui/fields/TextField'
import type { PayoutForm } from './usePayoutForm'

/** Addresses of other networks are refused at once: later, the Fires have already left the wallet. */
export const addressError = ({ wallet_address }: PayoutForm) =>
  /^\s*0x/i.test(wallet_address)
    ? 'Esta dirección no es de TRON (TRC-20): las suyas empiezan con T'
    : null

/** Who is paid, and to which account or wallet. */
export function PayoutFields({
  form,
  onChange,
}: {
  form: PayoutForm
  /**
   * A chosen bank sends `bank_code` and `bank_name` in one call, so that a name can't stay beside
   * another bank's code.
   */
  onChange: (fields: Partial<PayoutForm>) => void
}) {
  // An empty address shows no error: `addressError` looks only for a leading `0x`, in either case
  // and after spaces, so ` 0XAb` is refused.
  return (
    <>
      <div className="grid min-[24rem]:grid-cols-2 gap-3">
        <TextField
          required
          label="Cédula"
          placeholder="V12345678"
          value={form.cedula}
          onChange={(cedula) => onChange({ cedula })}
        />
        <TextField
          required
          label="Teléfono"
          type="tel"
          placeholder="+58412..."
          value={form.telefono}
          onChange={(telefono) => onChange({ telefono })}
        />
      </div>
      {form.payout_method === 'bs' ? (
        <SelectField
          required
          label="Banco"
          placeholder="Selecciona un banco…"
          options={PAYOUT_BANK_OPTIONS}
          value={form.bank_code}
          onChange={(code) => onChange({ bank_code: code, bank_name: bankNameOf(code) })}
        />
      ) : (
        <TextField
          required
          label="Wallet Address (TRC-20)"
          placeholder="TL..."
          autoComplete="off"
          spellCheck={false}
          error={addressError(form)}
          value={form.wallet_address}
          onChange={(wallet_address) => onChange({ wallet_address })}
        />
      )}
    </>
  )
}
