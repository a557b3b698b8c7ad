/*
 * Shows the fields for buying Fires, by bank transfer or by dollars on TRON, and keeps none of
 * what is typed. The form comes in through props, and each field sends its change up through
 * onChange, so the owner holds the state and hands the merged form back. The chosen method decides
 * which half is mounted: the bank half asks for an amount and a reference, the dollar half for an
 * amount and a hash. Checking and sending are left to the owner.
 */
import { useState } from 'react'
import { formatAmount } from '@/core/format'
import { DEFAULT_USDT_TRON_WALLET, PLATFORM_BANK_DETAILS } from '@/core/settings'
import { digitsOf } from '@/core/typedNumbers'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { Steps } from '@/ui/Steps'
import { useTimeout } from '@/ui/useTimeout'
import { figuresOf, type WalletPracticeForm } from './walletPractice'

/**
 * Shared with WithdrawalForm, so that SimulatedWallet can put either form in the same place.
 * onChange takes only the fields that changed, and the owner merges them into the rest.
 */
export interface WalletFormProps {
  form: WalletPracticeForm
  onChange: (changes: Partial<WalletPracticeForm>) => void
}

/** The platform's real account, with a copy button that copies nothing. */
function Receiver({
  title,
  details,
  copyLabel,
}: {
  title: string
  details: string
  copyLabel: string
}) {
  // The click only flips this flag, which changes the button's text. After two seconds the timer
  // clears it and the copy label comes back; while the flag is false the delay is null.
  const [isCopied, setIsCopied] = useState(false)
  useTimeout(isCopied ? 2000 : null, () => setIsCopied(false))
  // With no account to show, a warning takes the place of the whole section, so the learner never
  // sees an empty box with a copy button.
  if (!details) {
    return (
      <Notice tone="warning" title={title}>
        Estos datos no están disponibles en este momento.
      </Notice>
    )
  }
  return (
    <section className="grid gap-3">
      <h3 className="text-section">{title}</h3>
      <pre className="overflow-x-auto rounded-field border border-line bg-raised p-4">
        {details}
      </pre>
      <Button look="quiet" onClick={() => setIsCopied(true)}>
        {isCopied ? '¡Copiado!' : copyLabel}
      </Button>
    </section>
  )
}

/**
 * Both amount fields are bound to form.amount, so typing 50 in one shows 50 in the other. Each bar
 * in the bank details, with the spaces around it, becomes a line break, which the pre element
 * keeps: "A | B" is shown as A above B. The reference passes through digitsOf on each change,
 * before it reaches the form.
 */
function BankPurchase({ form, onChange }: WalletFormProps) {
  return (
    <>
      <MoneyField
        label="Monto de fuegos"
        placeholder="Ej: 1000"
        sign="🔥"
        value={form.amount}
        onChange={(amount) => onChange({ amount })}
      />
      <Steps
        steps={[
          'Realiza el pago a los datos bancarios',
          'Ingresa la cantidad de fuegos y tu referencia',
          'Espera la aprobación del administrador',
        ]}
      />
      <Receiver
        title="Datos Bancarios para Pago"
        details={PLATFORM_BANK_DETAILS.replace(/\s*\|\s*/g, '\n')}
        copyLabel="Copiar Datos Bancarios"
      />
      <MoneyField
        label="Cantidad de Fuegos a Solicitar"
        placeholder="Ej: 100"
        sign="🔥"
        hint="El valor en Bs se calcula con la tasa TarvoQOR vigente al registrar tu solicitud."
        value={form.amount}
        onChange={(amount) => onChange({ amount })}
      />
      <TextField
        label="Referencia Bancaria (solo números)"
        inputMode="numeric"
        autoComplete="off"
        hint="Ingresa solo los números de tu comprobante de pago"
        value={form.reference}
        onChange={(reference) => onChange({ reference: digitsOf(reference) })}
      />
    </>
  )
}

/**
 * The amount here is in dollars, and figuresOf turns it into Fires: 2 gives 200. The hint is left
 * out until that result is above zero.
 */
function DollarPurchase({ form, onChange }: WalletFormProps) {
  const { fires } = figuresOf('buy', form)
  return (
    <>
      <Steps
        steps={[
          'Envía USD (TRON) a la billetera oficial',
          'Ingresa el monto en USD y el hash de la transacción',
          'Espera la aprobación del administrador',
        ]}
      />
      <Receiver
        title="Billetera oficial USD (TRON)"
        details={DEFAULT_USDT_TRON_WALLET}
        copyLabel="Copiar Billetera USD"
      />
      <MoneyField
        label="Monto a enviar en USD"
        placeholder="Ej: 1,00"
        sign="$"
        hint={fires > 0 && `Recibirás aproximadamente ${formatAmount(fires)} 🔥`}
        value={form.amount}
        onChange={(amount) => onChange({ amount })}
      />
      <TextField
        label="Hash de Transacción USD"
        placeholder="Ej: 0x..."
        autoComplete="off"
        hint="Pega aquí el hash de la transacción en TRON"
        value={form.hash}
        onChange={(hash) => onChange({ hash })}
      />
    </>
  )
}

/** Practises asking for Fires after a payment outside the platform. */
export function PurchaseForm({ form, onChange }: WalletFormProps) {
  // Switching the method swaps one half for the other, but what was typed survives because it
  // lives in the owner's form. The same amount then changes its meaning: Fires under a bank
  // transfer, dollars under TRON.
  return (
    <>
      <SegmentedChoice
        label="Forma de pago"
        isLabelHidden
        value={form.method}
        onChange={(method) => onChange({ method })}
        options={[
          { value: 'bs', label: 'Pago en Bs (Transferencia)' },
          { value: 'usdt', label: 'Pago en USD (TRON)' },
        ]}
      />
      {form.method === 'bs' ? (
        <BankPurchase {...{ form, onChange }} />
      ) : (
        <DollarPurchase {...{ form, onChange }} />
      )}
      <Notice tone="warning">
        Tu solicitud será revisada por un administrador. Asegúrate de que la referencia sea
        correcta.
      </Notice>
    </>
  )
}
