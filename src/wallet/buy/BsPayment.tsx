/*
 * Draws the part of a purchase that is paid by bank transfer: the account to pay, the amount in
 * Fires or bolívares, and the payment's reference. It holds no form state; edits go up through
 * `change`, and those in the fields also hide the field's error. The form may carry the rates it
 * was priced with, and when these give another price than the current ones, a warning offers to
 * ask by the sum already sent.
 */
import { useQuery } from '@tanstack/react-query'
import { formatBs } from '@/core/format'
import { readClipboard } from '@/core/links/clipboard'
import { CopyButton } from '@/core/links/CopyButton'
import { toCents } from '@/core/numbers'
import { outdatedQuery } from '@/core/screens/release'
import { PLATFORM_BANK_DETAILS } from '@/core/settings'
import { digitsOf } from '@/core/typedNumbers'
import { COPIED_ACCOUNT, isOfAccount } from '@/store/money/copiedAccount'
import { Notice } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { MoneyField } from '@/ui/fields/MoneyField'
import { SegmentedChoice } from '@/ui/fields/SegmentedChoice'
import { TextField } from '@/ui/fields/TextField'
import { DialogColumns } from '@/ui/overlays/Dialog'
import { toast } from '@/ui/overlays/toast'
import { Steps } from '@/ui/Steps'
import type { PaymentProps } from './paymentProps'
import {
  changeInput,
  conversionHint,
  lacksRate,
  NO_RATE,
  priceInBs,
  type PurchaseForm,
} from './purchase'

const INPUTS = [
  { value: 'fires', label: <span className="text-note">Escribir en Fuegos 🔥</span> },
  { value: 'bs', label: <span className="text-note">Escribir en Bs 💵</span> },
] as const

/**
 * Keyed by the form's own field names, so that `amountField` picks the texts, the value and the
 * field to change together.
 */
const AMOUNT_TEXTS = {
  amount: { label: 'Cantidad de Fuegos a Solicitar', placeholder: 'Ej: 100', sign: '🔥' },
  bs_amount: { label: 'Monto en Bolívares (Bs)', placeholder: 'Ej: 50000', sign: 'Bs' },
}

/**
 * The setting holds its lines in one string, parted by `|`: `A | B` becomes `A` and `B` on two
 * lines. The result is shown, copied and compared with a pasted reference, so all three use the
 * same text.
 */
const DETAILS = PLATFORM_BANK_DETAILS.split('|')
  .map((line) => line.trim())
  .join('\n')

/** A bank transfer to the platform, which an administrator finds by its reference. */
export function BsPayment({
  form,
  fiat,
  errors,
  change,
  isLoading,
}: PaymentProps & { isLoading: boolean }) {
  // While the rates are still loading, their lack isn't an error yet, so the message and the
  // button that leads back to Fires wait.
  const hasNoRate = !isLoading && lacksRate(form, fiat)
  const amountField = form.input === 'fires' ? 'amount' : 'bs_amount'
  // The two currencies have separate fields, so the form goes through `changeInput` with the
  // current rates instead of having only `input` set.
  const setInput = (input: PurchaseForm['input']) => {
    change(changeInput(form, input, fiat))
    errors.hide('amount')
  }
  // Shared by typing and pasting, so both are cut down in the same way. The reference stays text:
  // as a number, `0123456789` would lose its leading zero.
  const setReference = (text: string) => {
    change({ bank_reference: digitsOf(text) })
    errors.hide('bank_reference')
  }
  const pasteReference = async () => {
    // Browsers leave out `navigator.clipboard` on pages without a secure context, and some lack
    // `readText`. The first test must come first, as `in` throws on undefined.
    if (!('clipboard' in navigator && 'readText' in navigator.clipboard)) {
      toast.error('Tu navegador no permite pegar desde el portapapeles')
      return
    }
    const text = await readClipboard()
    // Each refusal leaves the field as it was. The account test comes last and catches a likely
    // slip: the copy button below puts the bank details on the clipboard, and their digits would
    // otherwise pass for a reference.
    if (text === null) toast.error('No se pudo acceder al portapapeles')
    else if (!/\d/.test(text)) toast.error('Lo que copiaste no tiene números')
    else if (isOfAccount(text, DETAILS)) toast.error(COPIED_ACCOUNT)
    else {
      setReference(text)
      toast.success('Referencia pegada')
    }
  }

  return (
    <DialogColumns
      aside={
        <>
          {' '}
          <Steps
            steps={[
              'Realiza el pago a los datos bancarios',
              'Ingresa la cantidad de fuegos y tu referencia',
              'Espera la aprobación del administrador',
            ]}
          />
          <BankDetails />
        </>
      }
    >
      <SegmentedChoice
        isLabelHidden
        label="Moneda del monto"
        options={INPUTS}
        value={form.input}
        onChange={setInput}
      />
      <MoneyField
        {...AMOUNT_TEXTS[amountField]}
        value={form[amountField]}
        onChange={(typed) => {
          // Writes only the field in use and drops `pricedBy`, since a newly typed amount is no
          // longer the one that was priced at those rates.
          change({ [amountField]: typed, pricedBy: undefined })
          errors.hide('amount')
        }}
        error={hasNoRate ? NO_RATE : errors.errorOf('amount')}
        hint={conversionHint(form, fiat)}
      />
      {form.input === 'fires' && <MovedRate {...{ form, fiat, change }} />}
      {hasNoRate && (
        <Button look="quiet" onClick={() => setInput('fires')}>
          Pedir en Fuegos
        </Button>
      )}
      <TextField
        label="Referencia Bancaria (solo números)"
        placeholder="0123456789"
        inputMode="numeric"
        autoComplete="off"
        value={form.bank_reference}
        onChange={setReference}
        error={errors.errorOf('bank_reference')}
        hint="Ingresa solo los números de tu comprobante de pago"
        end={
          <Button look="plain" title="Pegar desde portapapeles" onClick={pasteReference}>
            Pegar
          </Button>
        }
      />
    </DialogColumns>
  )
}

/**
 * Asks which price was sent, if the rate has changed during the visit to the bank: the old
 * price would be rejected now.
 */
function MovedRate({ form, fiat, change }: Pick<PaymentProps, 'form' | 'fiat' | 'change'>) {
  // Prices the same Fires twice, at the rates kept in the form and at the current ones.
  const [before, now] = [form.pricedBy, fiat].map((rates) => priceInBs(form.amount, rates))
  // Compared in cents, so rates that differ too little to change the price raise no warning. If
  // either price is missing there is nothing to compare.
  if (!before || !now || toCents(before) === toCents(now)) return null
  // The button converts with the former rates, not the current ones. If 100 Fires cost 5000 Bs and
  // now cost 5100, it asks by the 5000 Bs that were sent.
  return (
    <Notice tone="warning" title="La tasa cambió">
      <p>
        Ahora son {formatBs(now)}. ¿Ya enviaste {formatBs(before)}?
      </p>
      <Button
        look="quiet"
        size="small"
        className="mt-2"
        onClick={() => change(changeInput(form, 'bs', form.pricedBy))}
      >
        Pedir por lo que envié
      </Button>
    </Notice>
  )
}

/**
 * The outdated case is tested first, so that an account that may have changed is neither shown nor
 * copied. Until the query has answered, `isOutdated` is undefined and the details are shown. They
 * are a constant of the loaded page, so it takes a reload to renew them.
 */
function BankDetails() {
  const { data: isOutdated } = useQuery(outdatedQuery)
  return (
    <section className="grid gap-3">
      <h3 className="text-section">Datos Bancarios para Pago</h3>
      {isOutdated ? (
        <Notice tone="warning" title="La cuenta pudo cambiar">
          <p>Esta página lleva tiempo abierta. Actualízala antes de pagar.</p>
          <Button look="quiet" size="small" onClick={() => window.location.reload()}>
            Actualizar
          </Button>
        </Notice>
      ) : DETAILS ? (
        <>
          <pre className="overflow-x-auto rounded-field border border-line bg-raised p-4">
            {DETAILS}
          </pre>
          <CopyButton text={DETAILS} success="Datos bancarios copiados" failure="Error al copiar">
            Copiar Datos Bancarios
          </CopyButton>
        </>
      ) : (
        <Notice tone="warning">
          Los datos bancarios no están disponibles en este momento. Paga solo a una cuenta que la
          plataforma te haya confirmado.
        </Notice>
      )}
    </section>
  )
}
